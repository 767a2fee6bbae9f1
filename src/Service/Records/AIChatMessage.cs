namespace Storvane.Service;

/// <summary>A character's answer; an empty emotion leaves the face as it is.</summary>
public sealed record AIChatMessage(string? ConversationId, string? Message, string? Emotion, [WireKey("yesNo")] bool YesNo, bool Finished);

public sealed record AIChatReply([WireKey(ApiCodes.Chat)] AIChatMessage? Answer);
