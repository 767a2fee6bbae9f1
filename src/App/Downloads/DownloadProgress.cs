namespace Storvane.App;

/// <summary>How much of a download has come, in kilobytes.</summary>
public readonly record struct DownloadProgress(int SizeKb, int TotalKb);
