namespace Storvane.App;

/// <summary>The kinds of advertisements. The segmented ones are for a group of readers that the network picks.</summary>
public enum AdKind { None, RewardedVideo, Interstitial, SegmentedInterstitial }
