namespace Storvane.App;

/// <summary>
/// The reader's place in the story on this machine, in a file for each language. Small steps are written together,
/// but never later than two seconds after the first of them.
/// </summary>
public sealed class LocalSaveStore(LocalRecords records)
{
    private const int MostChanges = 6;
    private const double LongestWait = 2;

    /// <summary>The story's variable with the reader's name. It isn't saved: <see cref="SaveData.nickName"/> has the name.</summary>
    private const string PlayerVariable = "player";

    private Stored<LocalSaveData>? _file;
    private Stored<SentPlaces>? _sentFile;
    private LocalSaveData _local = new();

    /// <summary>Null when the save was written by an older version, which kept no such list.</summary>
    private SentPlaces? _sent;

    private int _changes;

    /// <summary>Called when the place that <see cref="Replace"/> took, or one that has followed it since, is in the file.</summary>
    private Action? _onReplaced;

    /// <summary>Null before there is a place to go on from. Change it through this class, or call <see cref="Save"/> afterwards.</summary>
    public SaveData? Data => _local.data;

    /// <summary>Opens the save of a language.</summary>
    public void Load(string? userId, string language)
    {
        records.Flush();
        var folder = LanguageName.Folder(language);
        _file = new Stored<LocalSaveData>(records, folder + "/save.data");
        _sentFile = SentPlaces.File(records, folder);
        _sent = _sentFile.Read();
        // Before there were languages, the file lay beside their folders.
        _local = _file.Read() ?? records.Read<LocalSaveData>("save.data") ?? new LocalSaveData();
        _local.userId = userId;
        _changes = 0;
    }

    /// <summary>Writes at once. False when that fails, which is logged.</summary>
    public bool Save()
    {
        _changes = 0;
        Data?.variables?.Remove(PlayerVariable);
        Data?.variablesInit?.Remove(PlayerVariable);
        return _file?.Write(_local) ?? false;
    }

    /// <summary>
    /// Takes the place that the running story reports, with the variables as they are at that moment: a story that resumes there runs the
    /// following statements again.
    /// </summary>
    /// <param name="soon">Small steps may wait a moment and are written together; the end of a chapter may not.</param>
    /// <param name="onWritten">Called when the place is in the file, unless it was there already.</param>
    public void SetCommandId(
        string? commandId, IReadOnlyDictionary<string, string> variables, bool soon = true, Action? onWritten = null)
    {
        if (Data is not { } place || _file is null)
            throw new InvalidOperationException("There is no place to change yet.");

        var now = variables.Where(variable => variable.Key != PlayerVariable).ToDictionary();
        if (soon && place.commandId == commandId && SameVariables(place.variables, now))
            return;
        (place.commandId, place.variables) = (commandId, now);
        WriteSoon(onWritten);
        if (!soon || ++_changes == MostChanges)
            Save();
    }

    /// <summary>Takes another place in the story, with its own variables, and writes it at once.</summary>
    /// <param name="onWritten">Called when it is in the file, which is later when the disk is full.</param>
    public void Replace(SaveData place, Action? onWritten = null)
    {
        _local.data = place;
        _onReplaced = onWritten ?? _onReplaced;
        WriteSoon(null);
        SaveTwice();
    }

    /// <summary>Takes the place that the service knows, unless this machine knows a newer one.</summary>
    /// <returns>Whether it took one that this machine neither sent nor took before.</returns>
    public bool ApplyServerSave(ServerSave save)
    {
        var isFromElsewhere = false;
        if (!IsNewerThan(save))
        {
            isFromElsewhere = _sent?.Contains(save.Place, save.Number) == false;
            var place = save.Place.Copy();
            place.nickName ??= Data?.nickName;
            Replace(place);
        }
        MarkAccepted(save.Place, save.Number);
        return isFromElsewhere;
    }

    /// <summary>Whether the service has this very place already, as far as this machine knows.</summary>
    public bool IsAccepted => Data is { } place && _sent?.accepted == SentPlaces.Mark(place);

    /// <summary>To be called before a place is sent: the program may end before the answer.</summary>
    /// <param name="number">The one that it gets at the service.</param>
    public void MarkSent(SaveData place, string number)
    {
        _sent ??= new SentPlaces();
        if (!_sent.Add(place, number))
            return;
        SaveTwice();
        _sentFile?.Write(_sent);
    }

    /// <summary>To be called when the service has accepted a place.</summary>
    public void MarkAccepted(SaveData place, string number)
    {
        _sent ??= new SentPlaces();
        _sent.Accept(place, number);
        _sentFile?.Write(_sent);
    }

    /// <summary>The version before is kept for when the file gets damaged. It mustn't be older than what the service has from here.</summary>
    private void SaveTwice()
    {
        Save();
        Save();
    }

    private void WriteSoon(Action? onWritten) => _file?.WriteSoon(_local, LongestWait, () =>
    {
        _changes = 0;
        onWritten?.Invoke();
        (var onReplaced, _onReplaced) = (_onReplaced, null);
        onReplaced?.Invoke();
    });

    /// <summary>
    /// Whether the place here is the newest: the service's was sent from this machine, so that this one is the same or newer. Otherwise the
    /// reader has read on at another machine since.
    /// </summary>
    public bool IsNewerThan(ServerSave save)
    {
        if (Data is null || Data.episodeId != save.Place.episodeId)
            return false;
        var sameChapter = Data.chapterId == save.Place.chapterId;
        return save.Origin switch
        {
            SaveOrigin.None => true,
            SaveOrigin.Reader when _sent is not null => _sent.Contains(save.Place, save.Number),
            _ => sameChapter,
        };
    }

    private static bool SameVariables(Dictionary<string, string>? some, Dictionary<string, string> others) =>
        some?.Count == others.Count && !some.Except(others).Any();
}
