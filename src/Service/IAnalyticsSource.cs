namespace Storvane.Service;

/// <summary>Provides the analytics that the client sends along with its requests.</summary>
public interface IAnalyticsSource
{
    bool HasPending { get; }

    /// <summary>The waiting events as one text; they stay in the queue until they are acknowledged.</summary>
    string GetPayload();

    void Acknowledge(IReadOnlyList<string?> ids);

    /// <summary>The service wants no more analytics.</summary>
    void Disable();
}
