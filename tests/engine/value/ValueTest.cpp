#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

using namespace engine;

TEST(Value, tellsKindsApart) {
    EXPECT_EQ(Value(1).kind(), Value::Kind::Int);
    EXPECT_EQ(Value(std::size_t(1)).kind(), Value::Kind::Long);
    EXPECT_EQ(Value(true).kind(), Value::Kind::Bool);
    EXPECT_EQ(Value("1").kind(), Value::Kind::Text);
    EXPECT_EQ(json::encode(json::decode(R"({"a":[1,2.5,"x",null,true],"b":{}})")),
              R"({"a":[1,2.5,"x",null,true],"b":{}})");
    EXPECT_EQ(convert::toInt32(2.5), 2);
}
