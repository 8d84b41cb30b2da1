/*
 * Tries the checker on small sets of files with a planted mistake and compares what it says with
 * the one complaint expected. The method check writes the kit and the files of a case into a
 * temporary folder, points Resources there, runs the checks and cuts the folders out of the
 * complaints. The table of mistakes drives MistakeTest, one test for each row. Two more tests
 * cover input that must raise no complaint and the sheets that describe component classes.
 */
#include "engine/object/Resources.h"
#include "engine/value/Pattern.h"
#include "tests/support/EngineTest.h"
#include "tools/checker/Checks.h"
#include "tools/checker/ClassSheet.h"
#include "tools/checker/SourceFile.h"

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

// One file for check to write. The folders in its path matter as much as its text: they place it
// among the templates, clips or tables, and a path below src makes check look at sources as well.
struct File {
    // Relative to the folder of the test, with slashes; write makes the folders on the way.
    std::string path;
    // The whole contents. Line breaks in it count, because the expected messages name lines.
    std::string text;
};

// Sound files that the mistaken ones build on.
const File kit[] = {
    {"templates/kit.xml", "<object name='kit'>\n"
                          "<parameters tint='ink' click=''/>\n"
                          "<Image colour='{tint}'/><Button click='{click}'/>\n"
                          "<object name='label'><Text/></object>\n"
                          "</object>"},
    {"templates/wrapper.xml", "<object><parameters tint=''/>\n<use template='kit' tint='{tint}'/></object>"},
    {"templates/base.xml", "<object><parameters text=''/><SharedRequestSpinner _art='{text}'/></object>"},
    {"templates/bubble.xml", "<object name='a'><Teletype/><CanvasGroup/><SharedTutorialDialog _hand1='#a' _hand2='#a'"
                             " _container='#a' _tapToContinue='#a' _group='#a' _text='#a'/></object>"},
    {"controllers/chest.json", R"({"states": {"open": {"clip": "open"}}})"},
    {"clips/open.json", "{}"},
};

// A screen with this in its second line.
File screen(const std::string &line) {
    return {"templates/screen.xml", "<object name='screen'>\n" + line + "\n</object>"};
}

// A clip with this in its second line, and a chest that plays it.
std::vector<File> clip(const std::string &line) {
    // This clip takes the place of the empty one in the kit. The kit's controller chest plays it
    // in the state open, and the screen uses chest, so the clip's objects and calls are compared
    // with a template that really plays it. The screen has an object lid but none called lit, and
    // lid carries no component with an alpha; rows on clips build on both facts.
    return {{"clips/open.json", "{\n" + line + "\n}"},
            screen("<AnimationController states='chest'/><object name='lid'/>")};
}

File tutorial(const std::string &line) {
    return {"tutorials/lesson.xml", "<object name='lesson'><Tutorial/>\n" + line + "\n</object>"};
}

// A source with this in its second line.
File source(const std::string &line) {
    return {"src/Gift.cpp", "// Gifts\n" + line};
}
// The keys carry the prefix "Source.", which templates and sources may leave out: @GIFT finds
// Source.GIFT, and the complaint about setKey("GFIT") names Source.GFIT. One text is a question
// and the other isn't, because the row on titles expects a complaint about "Daily gift" and none
// about "Who may join?", though both use the same font.
const File words = {"gameserver/tables/localizations/gifts.tsv",
                    "key\ttranslations\nSource.GIFT\tDaily gift\nSource.ASKED\tWho may join?"};
// Makes both button sprites exist for the row that puts one text on two buttons. Without them that
// row would also hear of unknown sprites, and it may hear only one complaint.
const File twoLooks = {"sprites/atlas.txt", "page 0 8 8\nsprite ui/buttonGold 0 0 0 4 4 4 4 0 0 0 0 0.5 0.5\n"
                                            "sprite ui/buttonGreen 0 4 0 4 4 4 4 0 0 0 0 0.5 0.5"};
// A table with right names for the misspelt ones to be compared with. The names godos and good are
// close enough to get the hint "is it goods?", and amuont gets "is it amount?".
const File goods = {"gameserver/tables/goods.tsv", "id\tamount\n1\t2"};

// A row of the table below: files to lay over the kit, and the one complaint they must raise.
// Files that are right themselves but needed for the case, such as goods or words, belong in the
// same list.
struct Mistake {
    // Written in this order after the kit, so of two files with the same path the later one stays.
    std::vector<File> files;
    // With "screen.xml:2: InputField.label … it has no Text" the complaint must begin with
    // "screen.xml:2: InputField.label" and end with "it has no Text", whatever stands between.
    // Without the gap only the beginning is compared, so a message may break off early. One that
    // ends in the gap asks nothing of the end.
    std::string message; // its beginning, and after " … " its end
};

// A row's files must be right in everything but the one mistake, since a second complaint fails
// the test. Lines are counted from 1 and include the heading of a table, so the second row of
// goods is goods.tsv:3. If a mistake comes in through a use, the message names the place where the
// value ends up, then the uses from the inside out: wrapper hands "rde" on to kit, which gives
// kit.xml:3, used at wrapper.xml:2 and screen.xml:2.
const Mistake mistakes[] = {
    // The file as a whole
    {{screen("<object>")}, "screen.xml:3: Start-end tags mismatch"},
    {{screen("</object><object>")}, "screen.xml:2: a second root <object>"},
    {{screen("Howdy")}, "screen.xml:2: stray text \"Howdy\""},
    {{screen("<Text>Howdy</Text>")}, "screen.xml:2: stray text \"Howdy\""},
    {{{"templates/screen.xml", "<object/>\n>"}}, "screen.xml:2: stray text \">\""},
    {{screen("<object x='1'\nx='2'/>")}, "screen.xml:3: x is written twice"},
    {{screen("<Text text='1'><text>2</text></Text>")}, "screen.xml:2: text is written twice"},
    {{screen("<obejct/>")}, "screen.xml:2: unknown element obejct"},
    // Receivers
    {{screen("<TieInReceiver _applyTo='ImageFill'/>")}, "screen.xml:2: this ImageFill receiver needs an Image"},
    {{screen("<Text/><TieInReceiver _postProcesses='TimeUntil'/>")}, "screen.xml:2: this Text receiver begins with"},
    {{screen("<Text/><TieInReceiver _postProcesses='GameDotMe, Warp'/>")},
     "screen.xml:2: TieInReceiver._postProcesses can't be"},
    {{screen("<TieInDispatcher _receivers='#a'/><object name='a'><TieInReceiver _applyTo='Scale'/></object>"
             "<object><TieInReceiver _applyTo='Enabled'/></object>")},
     "screen.xml:2: this Enabled receiver is in no dispatcher's _receivers"},
    // What templates read by name
    {{source(""), screen("<Text/><TieInReceiver/>")}, "screen.xml:2: nothing fills the key screen"},
    {{source(""), screen("<Text/><TieInReceiver _postProcesses='DataSourceValue amuont'/>")},
     "screen.xml:2: nothing fills the key amuont"},
    {{source(""), screen("<Text/><TieInReceiver _postProcesses='GameDotMe, MarrowenObjectToRowSet goods'/>")},
     "screen.xml:2: gameserver/objects.json has no row set goods"},
    {{source(""), screen("<MonoTrayFiller _tableName='godos'/>")}, "screen.xml:2: there is no table godos"},
    {{source(""), goods,
      screen("<MonoTrayFiller _tableName='goods'><_whereFilters><WhereFilter _column='amuont'/></_whereFilters>"
             "</MonoTrayFiller>")},
     "screen.xml:2: the table goods has no column amuont"},
    // What sources name
    {{source(R"(open<ModalGift>("modal/gfit");)")}, "Gift.cpp:2: there is no asset or object modal/gfit"},
    {{source(R"(open<ModalGift>("modalGift");)")}, "Gift.cpp:2: there is no asset modalGift"},
    {{source(R"(SoundPlayer::PlaySound("clik");)")}, "Gift.cpp:2: there is no asset clik"},
    {{source(R"(open<MonoModal>("kit");)")}, "Gift.cpp:2: the template kit has no <MonoModal/>"},
    {{source(R"(object().child("lable");)")}, "Gift.cpp:2: no template has an object lable"},
    {{source(R"(text->setKey("GFIT");)")}, "Gift.cpp:2: no file of … has the key Source.GFIT"},
    {{source(R"(me->getRowSet("gfits");)")}, "Gift.cpp:2: gameserver/objects.json has no row set gfits"},
    {{source(R"(TypeSelect::Select("godos");)"), goods}, "Gift.cpp:2: there is no table godos; is it goods?"},
    {{source(R"(TypeSelect::Select("good");)"), goods}, "Gift.cpp:2: there is no table good; is it goods?"},
    {{source(R"(row->getInt("amuont");)"), goods}, "Gift.cpp:2: there is no column amuont; is it amount?"},
    {{source(R"((*Game::Me())["frends"];)")}, "Gift.cpp:2: gameserver/objects.json has no row set frends"},
    {{source(R"(GetLocalized("club_ful");)")}, "Gift.cpp:2: no file of … has the key club_ful"},
    {{source(R"(toStateByName(won ? "StateWno" : "State" + name);)")}, "Gift.cpp:2: no class has a state StateWno"},
    {{source(R"(PlayTutorial("tutorial_loby");)")}, "Gift.cpp:2: no row of tutorials has the key_name tutorial_loby"},
    {{{"gameserver/tables/tutorials.tsv", "key_name\nwelcome_all"},
      source(R"(key = "tutorial_page", PlayTutorial("welcome_al");)")},
     "Gift.cpp:2: no row of tutorials has the key_name welcome_al"},
    // Objects
    {{screen("<object colour='red'/>")}, "screen.xml:2: objects have no attribute colour"},
    {{screen("<object at='middle'/>")}, "screen.xml:2: at can't be \"middle\""},
    {{screen("<object at='top' anchors='fill'/>")}, "screen.xml:2: at and anchors exclude each other"},
    {{screen("<object x='1e39'/>")}, "screen.xml:2: x can't be \"1e39\""},
    {{screen("<object hidden='yes'/>")}, "screen.xml:2: hidden can't be \"yes\": it takes true or false"},
    // Uses and parameters
    {{screen("<use template='absent'/>")}, "screen.xml:2: there is no template absent"},
    {{screen("<use template='screen'/>")}, "screen.xml:2: the template screen uses itself"},
    {{screen("<use template='kit' tnit='red'/>")}, "screen.xml:2: kit has no parameter tnit"},
    {{screen("<use template='kit' size='big'/>")}, "screen.xml:2: size can't be \"big\": it takes 2 numbers"},
    {{screen("<use template='kit' offsets='1 2 3 4'/>")}, "screen.xml:2: offsets are for an object that stretches"},
    {{screen("<use template='kit' anchors='1 1 0 0'/>")}, "screen.xml:2: the anchors are the wrong way round"},
    {{screen("<use template='kit' at='fillTop' size='-5 -5'/>")}, "screen.xml:2: a size can be below 0 only"},
    {{screen("<use template='kit'><object slot='foot'/></use>")}, "screen.xml:2: there is no slot foot"},
    {{screen("<use template='wrapper' tint='rde'/>")},
     "kit.xml:3: Image.colour can't be \"rde\" … (used at wrapper.xml:2, screen.xml:2)"},
    {{screen("<Text text='{lable}'/>")}, "screen.xml:2: {lable} is none of this template's <parameters>"},
    {{screen("<object name='{ a }'/>")}, "screen.xml:2: { a } is none of this template's <parameters>"},
    {{screen("<parameters a='{b}'/><object name='{a}'/>")}, "screen.xml:2: a default can't name another parameter"},
    {{screen("<object name='{a'/>")}, "screen.xml:2: the brace of {a isn't closed"},
    {{screen("<parameters label=''/>")}, "screen.xml:2: the parameter label is never used"},
    {{screen("<parameters size=''/>")}, "screen.xml:2: size is an attribute of <use>"},
    // Components and fields
    {{screen("<Imgae/>")}, "screen.xml:2: there is no component class Imgae"},
    {{screen("<Graphic/>")}, "screen.xml:2: Graphic is abstract"},
    {{screen("<Image\nsprit='a'/>")}, "screen.xml:3: Image has no field sprit"},
    {{screen("<Image sprite='absent'/>")}, "screen.xml:2: Image.sprite … there is no Sprite absent"},
    {{screen("<Image enabled='flase'/>")}, "screen.xml:2: Image.enabled can't be \"flase\": it takes true or false"},
    {{screen("<Image keepAspect='1'/>")}, "screen.xml:2: Image.keepAspect can't be \"1\""},
    {{screen("<Image kind='17'/>")}, "screen.xml:2: Image.kind can't be \"17\": it takes one of automatic, simple"},
    {{screen("<Canvas order='99999999999'/>")}, "screen.xml:2: Canvas.order … it is out of range"},
    {{screen("<MonoAnimStateMachine><_stateAnimClips><StateAnims nme='a'/></_stateAnimClips></MonoAnimStateMachine>")},
     "screen.xml:2: MonoAnimStateMachine._stateAnimClips is wrong … has no field nme"},
    // References
    {{screen("<use template='kit'/><InputField label='#label'/>")},
     "screen.xml:2: InputField.label … this template has no #label"},
    {{screen("<object name='a'/><object name='a'/><Toggle mark='#a'/>")},
     "screen.xml:2: Toggle.mark … #a is ambiguous"},
    {{screen("<InputField label='#screen'/>")}, "screen.xml:2: InputField.label … it has no Text"},
    {{screen("<use template='base'/>")}, "base.xml:1: SharedRequestSpinner._art must be set (used at screen.xml:2)"},
    {{screen("<InputField/>")}, "screen.xml:2: InputField.label must be set"},
    // Calls
    {{screen("<Button click='#screen.jump'/>")}, "screen.xml:2: Button.click … #screen has no method jump"},
    {{screen("<Button click='#screen.setActive'/>")}, "screen.xml:2: Button.click … needs an argument"},
    {{screen("<Button click='#screen.setActive(soon)'/>")}, "screen.xml:2: Button.click … doesn't take soon"},
    {{screen("<Button click='#screen.setActive($)'/>")}, "screen.xml:2: Button.click … this event has no value for $"},
    {{screen("<AuthoredTween to='2'/><Button click='#screen.play(1)'/>")},
     "screen.xml:2: Button.click … doesn't take 1"},
    {{screen("<Image/><Toggle change='#screen.setAlpha($)'/>")},
     "screen.xml:2: Toggle.change … the value of this event"},
    {{screen("<use template='kit' click='#label.setActive(true)'/>")},
     "kit.xml:3: Button.click … this template has no #label (used at screen.xml:2)"},
    {{screen("<Image/><CallComponentMethod _component='#screen' _choices='setAlpha' args='half'/>")},
     "screen.xml:2: Void setAlpha(Single) doesn't take [\"half\"]"},
    {{screen("<CallStaticMethod _className='CommonActions' _choices='jump'/>")},
     "screen.xml:2: CommonActions has no method \"jump\""},
    {{screen("<InstantiateClass _className='Jump' args='1'/>")}, "screen.xml:2: there is no such class"},
    {{screen("<Image/><SetComponentValue component='#screen' propertyName='coluor'/>")},
     "screen.xml:2: Image has no field \"coluor\""},
    {{screen("<Image/><SetComponentValue component='#screen' propertyName='colour' _value='rde'/>")},
     "screen.xml:2: Color colour can't be \"rde\""},
    {{screen("<SetSceneObjectValue _target='#screen' args='true'/>")},
     "screen.xml:2: SetSceneObjectValue takes no args"},
    {{screen("<InstantiateServerCommand _className='ServerBase.EventSnyc'/>")},
     "screen.xml:2: there is no command \"ServerBase.EventSnyc\""},
    // Texts
    {{screen("<Text style='tilte'/>")}, "screen.xml:2: Text has no style tilte"},
    {{{"styles/text.xml", "<styles>\n<Text name='a' size='big'/></styles>"}}, "text.xml:2: Text.size can't be \"big\""},
    {{{"styles/text.xml", "<styles><Text name='a' style='a'/></styles>"}}, "the style a:1: … builds on itself"},
    {{screen("<Text text='@ABSENT'/>")}, "screen.xml:2: no file of … has the key Source.ABSENT"},
    {{screen("<Text text='Howdy'/>")}, "screen.xml:2: \"Howdy\" can't be translated"},
    {{screen("<Text text='&lt;sprite name=\"cion\">'/>")}, "screen.xml:2: there is no inline sprite cion"},
    {{{"gameserver/tables/words.tsv", "key\ten\nWON\t5 <sprite=coin>"}}, "words.tsv:2: an inline sprite is written as"},
    {{{"gameserver/tables/languages.tsv", "code\tactive\nen\t1\nde\t1\nfr\t0"},
      {"gameserver/tables/goods.tsv", "id\tname\tname.de\n1\tHat\tHut\n2\tBoot"}},
     "goods.tsv:3: \"Boot\" has no translation in the column name.de"},
    {{{"gameserver/tables/languages.tsv", "code\tactive\nen\t1\nde\t1"},
      {"gameserver/tables/words.tsv", "key\ttranslations\ttranslations.de\nWON\t<b>{0}</b> won {1}\t{1} für {0}"}},
     "words.tsv:2: \"{1} für {0}\" has other placeholders"},
    {{{"gameserver/tables/words.tsv", "key\ten\nWON\t5 <sprite name=\"cion\">"}},
     "words.tsv:2: there is no inline sprite cion"},
    {{{"fonts/title.json", "{\n\"outlien\": 1}"}}, "title.json:2: Material has no field outlien"},
    // House words
    {{words, screen("<Text font='display' text='@GIFT'/><object><Text font='display' text='@ASKED'/></object>")},
     "screen.xml:2: \"Daily gift\" is a title; write \"Daily Gift\""},
    {{words, twoLooks,
      screen("<object><Image sprite='ui/buttonGold'/><AnimButton/><object><Text text='@GIFT'/></object></object>\n"
             "<object><Image sprite='ui/buttonGreen'/><AnimButton/><object><Text text='@GIFT'/></object></object>")},
     "screen.xml:3: \"Daily gift\" stands on buttonGreen here, and on buttonGold in "},
    {{{"gameserver/tables/currencies.tsv", "id\tname\tname.de\n1\tClub of Hearts\tHerzclub\n2\tClub card\tClubkarte"}},
     "currencies.tsv:3: \"Club card\" is a name; write \"Club Card\""},
    {{{"gameserver/tables/goods.tsv", "id\tname\tname.de\n1\tUse a Power-up\tNutze ein Power-up"}},
     "goods.tsv:2: \"Power-up\" is written \"power up\""},
    {{{"gameserver/tables/goods.tsv", "id\tname\tname.de\n1\tWin 10,000 coins\tGewinne 10,000 Münzen"}},
     "goods.tsv:2: \"0,000\" is written \"12.345\""},
    // Clips
    {{screen("<AuthoredTween change='alpha' to='0'/>")}, "screen.xml:2: the tween on screen can't change its Alpha"},
    {clip(R"("loops": true)"), "open.json:2: unknown key \"loops\""},
    {clip(R"("objects": {"lid": {"turn": [[0, 1]]}})"), "open.json:2: nothing is called \"turn\""},
    {clip(R"("objects": {"lid": {"position": [[0, 1]]}})"), "open.json:2: \"lid\", position: no key is [0,1]"},
    {clip(R"("objects": {"lit": {"scale": [[0, 1]]}})"), "screen.xml:2: screen has no object lit for open.json:2"},
    {clip(R"("objects": {"lid": {"alpha": [[0, 1]]}})"), "screen.xml:2: lid has no Alpha for open.json:2"},
    {clip(R"("calls": [[0, "creak"]])"), "screen.xml:2: screen has no method creak for open.json:2"},
    {clip(R"("calls": [[0, "setSpeed"]])"), "screen.xml:2: Void setSpeed(Single) doesn't take … for open.json:2"},
    {{{"clips/open.json", R"({"objects": {"lid": {"scale": [[0, 1]]}}})"},
      screen("<MonoAnimStateMachine _stateObjects='#Idle'><_stateAnimClips><StateAnims _stateName='Idle'><_anims>"
             "<entry key='in' value='open'/></_anims></StateAnims></_stateAnimClips></MonoAnimStateMachine>"
             "<object name='Idle'/><object name='lid'/>")},
     "screen.xml:2: Idle has no object lid for open.json:1"},
    {{{"controllers/chest.json", "{\"states\": {\n\"open\": {\"next\": [{\"to\": \"shut\"}]}}}"}},
     "chest.json:2: there is no state \"shut\""},
    // Sounds
    {{screen("<AudioSource clip='moo'/>")}, "screen.xml:2: AudioSource.clip … "},
    {{screen("<Image/><ProgressFillReceiver _sound='moo'/>")}, "screen.xml:2: there is no sound moo"},
    {{screen("<MonoModal _music='polka'/>")}, "screen.xml:2: there is no play list polka"},
    {{screen("<CallStaticMethod _className='CommonActions' _choices='PlaySound' args='moo'/>")},
     "screen.xml:2: there is no sound moo"},
    {{{"playlists/polka.json", R"({"tracks": [{"clip": "moo"}]})"}}, "polka.json:1:  … there is no AudioClip moo"},
    {{{"gameserver/tables/currencies.tsv", "id\tatob_audio\n1\t\n2\t[\"moo\"]"}},
     "currencies.tsv:3: there is no sound moo"},
    {{{"gameserver/tables/sound_effects.tsv", "name\tpath\ncow\tmoo"}}, "sound_effects.tsv:2: there is no sound moo"},
    {{{"gameserver/tables/prizes.tsv", "display_content\n{\"_modal_music\": \"polka\"}"}},
     "prizes.tsv:2: there is no play list polka"},
    // Tutorials
    {{tutorial("<Slep/>")}, "lesson.xml:2: there is no component class Slep"},
    {{tutorial("<Sleep seconds='1'/>")}, "lesson.xml:2:  … "},
    {{tutorial("<Text/>")}, "lesson.xml:2: Text is no step of a tutorial"},
    {{tutorial("<WaitForBool moduleName='PlayState' memberName='isAsleep'/>")},
     "lesson.xml:2: Couldn't find member isAsleep on PlayState"},
    {{tutorial("<ModuleMethod className='PlayState' memberName='isThisRoundActive' parameters='two'/>")},
     "lesson.xml:2: Boolean isThisRoundActive(Int32) doesn't take"},
    {{tutorial("<Goto className='TutorialPage' methodName='lapsLeft' targetTutorialSteps='end'/>")},
     "lesson.xml:2: no step has the displayName end"},
    {{tutorial("<WaitForBool moduleName='PlayState' memberName='preventPostGameOn'/>")},
     "lesson.xml:2: Void preventPostGameOn() gives no Boolean"},
    {{tutorial("<Dialog dialogTemplate='bubble'><dialogs><DialogText isLocalized='true' "
               "localizationKey='ABSENT'/></dialogs></Dialog>")},
     "lesson.xml:2: there is no text with the key ABSENT"},
    {{tutorial("<Dialog><dialogs><DialogText text='Howdy'/></dialogs></Dialog>")},
     "lesson.xml:2: dialogTemplate must be set"},
    {{tutorial("<Tapigator/>")}, "lesson.xml:2: arrowTemplate must be set"},
    {{tutorial("<WaitForSceneObject path='?/kit/lable'/>"), source("")},
     "lesson.xml:2: nothing in the game is named lable"},
    {{tutorial("<BringForward><steps><BringForwardStep targetString='cart2'/></steps></BringForward>"),
      source("name = \"card\"")},
     "lesson.xml:2: nothing in the game is named cart2"},
    {{tutorial("<MarrowenMLWait mlString='needs 3 wins'/>")}, "lesson.xml:2: this is no JSON list of markup tokens"},
    {{tutorial("<PlayTutorial targetTutorial='absent'/>")}, "lesson.xml:2: PlayTutorial.targetTutorial … absent"},
    {{{"gameserver/tables/tutorials.tsv", "key_name\tasset_name\nfirst\tabsent"}},
     "tutorials.tsv:2: there is no tutorial absent"},
    {{{"gameserver/tables/levels/more.tsv", "id\ttutorial\n1\t\n2\tabsent"}},
     "more.tsv:3: no row of tutorials has the key_name absent"},
    {{{"tutorials/lesson.xml", "<object name='lesson'/>"}}, "lesson.xml:1: a tutorial begins with <Tutorial/>"},
    // Bundles
    {{{"bundles/fair/1/Editor/fair/tent.xml", "<object>\n<Imgae/></object>"}}, "tent.xml:2: there is no component"},
};

// Gives the tests a folder on disk and a way to run the checker over it. The findings are gathered
// in complaints, a list declared outside this class, and check hands them on after shortening the
// paths.
class CheckerTest : public EngineTest {
protected:
    // The fixture is destroyed after a failed assertion too, so the folder goes in that case as
    // well.
    ~CheckerTest() override { std::filesystem::remove_all(_folder); }

    // What the checker says of the kit and these files, without the folders of the file names.
    std::vector<std::string> check(const std::vector<File> &files) {
        // A test may call check twice, as WhatIsRightPassesInSilence does, and files of the first
        // call must not be checked again in the second. Removing a folder that doesn't exist is no
        // error, so the first call needs no special case.
        std::filesystem::remove_all(_folder);
        // The kit is present in each case and therefore must raise no complaint by itself. Its
        // template base, for example, is fine alone; only a use that leaves the parameter text
        // empty brings the message that _art must be set.
        std::ranges::for_each(kit, [this](const File &file) { write(file); });
        // Has to follow the kit, because a case may replace one of the kit's files, as the rows
        // with their own clips/open.json do.
        std::ranges::for_each(files, [this](const File &file) { write(file); });
        // Needed before the checks, so that names are looked up among the files just written.
        Resources::setFolders({_folder});
        // True only for cases that include a source. The answer is used twice: to read the sources
        // only where there is a folder, and to leave out checkNames where there is none.
        const bool hasSources = std::filesystem::exists(_folder + "/src");
        const auto sources = hasSources ? SourceFile::below(_folder + "/src") : std::vector<SourceFile>();
        // Called with an empty list too, when the case has no sources, and ahead of both checks.
        learnDataNames(sources);
        checkAssets();
        if (hasSources)
            checkNames(sources);
        // Matches the folder of the test and the folders of small letters that follow it.
        // FOLDER/templates/kit.xml:3 thus becomes kit.xml:3. A path without the test's folder in
        // front, such as gameserver/objects.json in some messages, stays whole.
        const engine::Pattern folders(_folder + "/([a-z]+/)*");
        // The texts are changed in place, and throughout their length, since one complaint can
        // name several files, as those with "used at" do.
        for (std::string &complaint : complaints)
            complaint = folders.replaceAll(complaint, "");
        // The list is returned by value, so the caller holds a copy that a later call doesn't
        // alter.
        return complaints;
    }

private:
    void write(const File &file) const {
        const std::filesystem::path path = _folder + "/" + file.path;
        // Opening a stream makes no folders, so they must be there first. Those that exist already
        // are left alone, which lets several files share one.
        std::filesystem::create_directories(path.parent_path());
        // The stream is a temporary: it is flushed and closed at the end of this statement, before
        // a check reads the file. Opening it also empties a file that is there already, so a case
        // replaces a file of the kit and doesn't add to it.
        std::ofstream(path) << file.text;
    }

    // The process id keeps test programs that run side by side out of each other's files: with
    // /tmp/ and process 4711 it is /tmp/checker4711. Tests within one process share the folder in
    // turn, which is why both check and the destructor clear it.
    std::string _folder = testing::TempDir() + "checker" + std::to_string(getpid());
};

// The parameter is the number of a row, not the row itself. A failing test ends in that number,
// counted from 0, so a row put into the middle of the table shifts the names of those after it.
class MistakeTest : public CheckerTest, public testing::WithParamInterface<std::size_t> {};

} // namespace

TEST_P(MistakeTest, IsNamedOnceWithFileAndLine) {
    // Must be written exactly as in the table, blanks included. In UTF-8 it is 5 bytes long, one
    // for each blank and three for the sign between, and size counts bytes just as find and substr
    // do.
    constexpr std::string_view gap = " … ";
    const auto &[files, message] = mistakes[GetParam()];
    const std::vector<std::string> said = check(files);
    // Ends the test if the number is wrong, because the lines below read said[0]. Asking for
    // exactly one also catches a mistake that is reported twice or draws others after it; the
    // message then prints the whole list.
    ASSERT_EQ(said.size(), 1u) << message << "\n" << testing::PrintToString(said);
    const std::size_t split = message.find(gap);
    // For "a … b" split is 1 and the end starts at byte 6, which is "b". Without a gap split is
    // npos: the end stays empty, which fits the end of every text, and substr(0, npos) below gives
    // the whole message.
    const std::string end = split == std::string::npos ? "" : message.substr(split + gap.size());
    EXPECT_TRUE(said[0].starts_with(message.substr(0, split)) && said[0].ends_with(end)) << said[0] << "\n" << message;
}
// The upper limit of Range is left out, so the numbers run from 0 to the last row. The size comes
// from the table, and a new row needs no change here.
INSTANTIATE_TEST_SUITE_P(Each, MistakeTest, testing::Range<std::size_t>(0, std::size(mistakes)));

// The counterpart to the table: input close to some of its rows, but right. A checker that
// complained too readily could pass the rows and would fail here.
TEST_F(CheckerTest, WhatIsRightPassesInSilence) {
    // Here setSpeed gets its number 2, which the row with [0, "setSpeed"] leaves out, and lid is
    // changed in its scale, which it has, not in its alpha. As the kit is written too, silence
    // here also shows that the kit is right.
    EXPECT_EQ(check(clip(R"("objects": {"lid": {"scale": [[0, 1]]}}, "calls": [[0, "setSpeed", 2]])")),
              std::vector<std::string>());
    // Three strings that resemble names and must be let through: "image/png" looks like the path
    // of an asset, "Source.GIFT_" is only the beginning of a key that is completed at run time,
    // and "tutorial_page" looks like the key of a tutorial but is read as a column.
    EXPECT_EQ(
        check({source(R"(share("image/png"), text->setKey("Source.GIFT_" + name), row->getInt("tutorial_page");)")}),
        std::vector<std::string>());
}

TEST_F(CheckerTest, EveryClassHasItsSheet) {
    // Goes through the registered classes, so a class added later is covered without a change
    // here. A sheet has to open with the name of its class.
    for (const ClassInfo *kind : ClassInfo::all())
        EXPECT_TRUE(classSheet(*kind).starts_with(kind->name()));
    // Image stands in for the rest because its sheet has all four kinds of entry looked for below.
    const std::string sheet = classSheet(*ClassInfo::find("Image"));
    // In turn: a field that takes an asset, a field with a fixed choice of names, something that
    // comes from the base class Graphic, and a method with the type of its argument. On failure
    // the whole sheet is printed, since the part alone wouldn't show what was written instead.
    for (const char *part : {"the path of a Sprite", "one of automatic, simple", "from Graphic", "setAlpha(Single)"})
        EXPECT_NE(sheet.find(part), std::string::npos) << sheet;
}
