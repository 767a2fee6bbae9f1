using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>What the application runs on.</summary>
/// <param name="Close">Ends the program after this frame.</param>
public sealed record AppHost(
    FrameLoop Loop, StoryPlayer Player, SoundMix Mix, Folders Folders, Preferences Preferences, Settings Settings, CrashLog Crashes,
    Action Close);
