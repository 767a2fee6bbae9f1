using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// What lies over everything else: notes, the busy indicator, the loading screen, and the dialogs that are needed before there is a menu.
/// </summary>
public sealed class LoadingUI : Overlay
{
    private const float LongSilence = 8;

    /// <summary>Most pictures of news are there by then, and don't move the words that are being read.</summary>
    private static readonly TimeSpan Moment = TimeSpan.FromSeconds(0.3);

    /// <summary>How long the loading screen fades. When the program starts it is there at once, with the window.</summary>
    internal const float FadeAfterStart = 0.4f;

    private readonly NoteUI _notes = new();
    private readonly BusyIndicator _busy = new();
    private readonly LoadingScreenUI _screen = new();
    private readonly ModalUI _modal = new();
    private readonly ResourceProvider _pictures;
    private int _working;

    /// <summary>How many answers the reader waits for that they can do without, until they no longer want to.</summary>
    private int _outside;
    private TaskCompletionSource _impatience = new();

    /// <summary>How much had arrived in the last frame, and the seconds since it changed.</summary>
    private (int Arrived, float Seconds) _silence = (-1, 0);

    private Modal? _slow;

    /// <param name="pictures">Brings the pictures of announcements.</param>
    public LoadingUI(ResourceProvider pictures)
    {
        _pictures = pictures;
        _screen.SetVersion(Device.ApplicationVersion);
        Add(_notes, _busy, _screen, _modal);
    }

    /// <summary>The runners of those requests that the reader may have to wait for.</summary>
    public IReadOnlyList<RequestRunner> Services { get; init; } = [];

    /// <summary>Leaves the program, which is safe at any time.</summary>
    public Action Exit { get; init; } = () => { };

    /// <summary>Covers the story with the loading screen's picture until there is something to see.</summary>
    public Control Curtain { get; } = new NightPicture();

    /// <summary>Shows or hides the loading screen.</summary>
    public void SetVisible(bool visible)
    {
        if (visible)
            Curtain.Visible = true;
        _screen.SetVisible(visible);
        ShowBusy();
    }

    /// <summary>Uncovers the story, which is ready.</summary>
    public void ShowStory()
    {
        Curtain.FadeTime = FadeAfterStart;
        Curtain.Visible = false;
        SetVisible(false);
    }

    /// <summary>Shows on the loading screen how much has been downloaded.</summary>
    public void ShowDownloadProgress(DownloadProgress progress)
    {
        _screen.SetDataSize(progress.SizeKb, progress.TotalKb);
        _screen.SetProgress(progress.TotalKb > 0 ? (float)progress.SizeKb / progress.TotalKb : 0);
    }

    /// <summary>Whether the reader waits for something that they asked for, and can press nothing else.</summary>
    public bool IsBusy => _working > 0;

    /// <summary>Whether they have to wait, or to answer a dialog, before they can do anything else.</summary>
    public bool HoldsReader => IsBusy || _modal.HasModals;

    /// <summary>Lets nothing be pressed until the work is done.</summary>
    public async Task<T> Busy<T>(Func<Task<T>> work)
    {
        _working++;
        ShowBusy();
        try
        {
            return await work();
        }
        finally
        {
            _working--;
            ShowBusy();
        }
    }

    public Task Busy(Func<Task> work) => Busy(() => WithoutAnswer(work));

    /// <summary>
    /// Lets nothing be pressed until an answer has come that the reader can do without, such as that of a service of others. It may never
    /// come: after a long silence they can go on. This gives nothing then, and <paramref name="late"/> takes the answer if it still comes.
    /// </summary>
    public Task<T?> WaitFor<T>(Task<T> answer, Action<T>? late = null) => Busy(async () =>
    {
        _outside++;
        await Task.WhenAny(answer, _impatience.Task);
        _outside--;
        if (answer.IsCompleted)
            return await answer;
        MainThread.LetRun(TakeLate());
        return default(T);

        async Task TakeLate()
        {
            try
            {
                var given = await answer;
                late?.Invoke(given);
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                Log.Warn($"Nothing came of what the reader no longer waits for: {error.Message}");
            }
        }
    });

    public Task WaitFor(Task answer) => WaitFor(WithoutAnswer(() => answer));

    /// <summary>Does a step of the start until it succeeds: each failure is told, and the dialog's button tries again.</summary>
    /// <param name="cancel">Ends the attempts, as when the reader begins something else.</param>
    public async Task<T> Retry<T>(Func<Task<T>> step, CancellationToken cancel)
    {
        while (true)
        {
            try
            {
                var answer = await step();
                cancel.ThrowIfCancellationRequested();
                return answer;
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                cancel.ThrowIfCancellationRequested();
                await ShowNetworkError(error);
                cancel.ThrowIfCancellationRequested();
            }
        }
    }

    public Task Retry(Func<Task> step, CancellationToken cancel) => Retry(() => WithoutAnswer(step), cancel);

    /// <summary>Does something that the reader asked for and waits for. False when it fails, which a dialog tells them.</summary>
    public async Task<bool> Try(Func<Task> work)
    {
        try
        {
            await Busy(work);
            return true;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            await ShowNetworkError(error);
            return false;
        }
    }

    /// <summary>Logs a failure and shows a dialog about it in the reader's language.</summary>
    public Task ShowNetworkError(Exception error)
    {
        if (error is ClientException or ServiceException)
            Log.Error(error.Message);
        else
            Log.Error("A step failed", error);
        return ShowPopup(null, new LocalizedText((error as ClientException)?.TextKey ?? "NETWORK_DEFAULT_ERROR"));
    }

    /// <summary>Shows a note that needs no answer, as soon as the story can be seen and no dialog is open.</summary>
    public void ShowNote(string title, string text = "") => _notes.Show(title, text);

    /// <summary>A text with one button.</summary>
    public Task ShowPopup(string? title, string? text) => _modal.ShowMessage(title, text);

    /// <summary>Asks for one of several texts; there is no way around an answer.</summary>
    public Task<string?> ShowSelectList(string message, IReadOnlyList<string> items, string? selected = null) =>
        _modal.Ask<string?>(answer => new ModalList(message, items, answer, selected), null, closable: false);

    /// <summary>Shows news, of which the picture may come later. False when there are no words, and no picture soon.</summary>
    public async Task<bool> ShowAnnouncement(string title, string text, string? image)
    {
        var hasWords = !string.IsNullOrWhiteSpace(title + text);
        var picture = hasWords ? TextureLoader.Load(image, _pictures) : TextureLoader.LoadSoon(image, _pictures);
        if (hasWords)
            await Task.WhenAny(picture, Task.Delay(Moment));
        else if (await picture is null)
            return false;
        return await _modal.Ask<bool>(close => new ModalAnnouncement(title, text, picture, close), true);
    }

    /// <summary>Takes all dialogs away without an answer.</summary>
    public void CloseAll() => _modal.CloseAll();

    protected override void Tick(Input input, float seconds)
    {
        _notes.Visible = !Curtain.Visible && !_modal.HasModals;
        ListenForAnswers(seconds);
        base.Tick(input, seconds);
    }

    /// <summary>
    /// If the reader waits and nothing has arrived for long, a dialog offers to try again. It stays while failed requests are repeated, and
    /// closes as soon as something arrives.
    /// </summary>
    private void ListenForAnswers(float seconds)
    {
        var arrived = Services.Sum(service => service.Arrived);
        var waits = (IsBusy || _screen.Visible) && !IsCovered
            && (_slow is not null || _outside > 0 || Services.Any(service => service.IsWaiting));
        var isSilent = waits && arrived == _silence.Arrived;
        _silence = (arrived, isSilent ? _silence.Seconds + seconds : 0);
        if (!isSilent)
        {
            _modal.CloseModal(_slow);
            _slow = null;
        }
        else if (_silence.Seconds > LongSilence && !_modal.HasModals)
        {
            _slow = _modal.OpenModal(new Dialog(
                null, new LocalizedText("SERVICE_IS_SLOW"),
                LocalizedText.Button("BUTTON_LEAVE", ButtonLook.Plain, Exit),
                LocalizedText.Button("BUTTON_TRY_AGAIN", ButtonLook.Main, TryAgain)));
        }
    }

    /// <summary>Our own service is asked again. The services of others aren't: the reader can begin anew.</summary>
    private void TryAgain()
    {
        foreach (var service in Services)
            service.GiveUp();
        // Whoever goes on may wait for something else at once.
        (var waiting, _impatience) = (_impatience, new TaskCompletionSource());
        waiting.SetResult();
        _silence = (-1, 0); // counts as something new, which closes the dialog
    }

    private static async Task<bool> WithoutAnswer(Func<Task> work)
    {
        await work();
        return true;
    }

    /// <summary>Whether the reader deals with something that a service of others shows.</summary>
    private bool IsCovered =>
        Parent is Container place && place.Children.Reverse().TakeWhile(layer => layer != this).Any(layer => layer.IsShown);

    private void ShowBusy() => _busy.Visible = IsBusy && !_screen.Visible;
}
