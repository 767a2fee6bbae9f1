namespace Storvane.Service;

/// <summary>What the story wants from a conversation: that it takes place, or a yes or no.</summary>
public enum ChatMessageType
{
    Chat = 1,
    YesNo = 2,
}
