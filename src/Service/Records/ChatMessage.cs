namespace Storvane.Service;

/// <summary>A character's answer; an empty emotion leaves the face as it is.</summary>
public sealed record ChatMessage(string? ConversationId, string? Message, string? Emotion, [WireKey("yesNo")] bool YesNo, bool Finished);

public sealed record ChatReply([WireKey(ApiCodes.Chat)] ChatMessage? Answer);
