#pragma once

// Where this copy of the game came from, and what it runs on; `Config` tells both. Servers know them by these names.
enum class DistributionPlatform { GooglePlay, AppleAppStore, AmazonApps, FacebookCanvas, Dev };
enum class HardwarePlatform { iOS, Android, WebGL, Editor };
