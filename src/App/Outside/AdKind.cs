namespace Storvane.App;

/// <summary>The kinds of advertisements. The segmented ones are for a group of readers that the network picks.</summary>
public enum AdKind { None, RewardedVideo, Interstitial, SegmentedInterstitial }

/// <summary>What became of an advertisement: it couldn't be shown, the reader left it, or it has earned its reward.</summary>
public enum AdEnd { Failed, Left, Rewarded }
