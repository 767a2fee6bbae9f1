namespace Storvane.App;

/// <summary>A file of a drama: its path in the story, and where the content store keeps it.</summary>
/// <param name="Hash">MD5 of the content, in hexadecimal digits; the cached file is named after it.</param>
/// <param name="EncryptionKey">The key that the store demands for the file; often none.</param>
/// <param name="EncryptLocal">Keep the cached file enciphered with that key.</param>
public sealed record ResourceInfo(
    string Path, string Hash, string Url, string? EncryptionKey = null, int SizeKb = 0, bool EncryptLocal = false);
