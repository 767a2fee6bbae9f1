namespace Storvane.App;

/// <summary>Sends the reader's place to the service when it isn't the one that was sent last.</summary>
public sealed class SaveUpload(LocalSaveStore store, GameClient client)
{
    /// <summary>What was sent last, and the place that it is a copy of: whoever begins again has another one, also at the same line.</summary>
    private SaveData? _last, _lastOf;

    /// <summary>Off until a chapter has been opened: before that the service may know a newer place than this machine.</summary>
    public bool Enabled { get; set; }

    /// <summary>When the last upload succeeded, in UTC; the smallest time before the first one.</summary>
    public DateTime LastTime { get; private set; }

    /// <summary>Does nothing before the reader has a name. Who reads on meanwhile keeps the newer place.</summary>
    public async Task Send(CancellationToken cancellation = default)
    {
        if (!Enabled || store.Data is not { nickName: not null } current || current == _lastOf && current.Compare(_last))
            return;
        var sent = current.Copy();
        await client.SaveGameProgress(sent, cancellation);
        (_last, _lastOf, LastTime) = (sent, current, DateTime.UtcNow);
    }
}
