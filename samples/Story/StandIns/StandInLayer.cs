using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Shows the stand-ins' dialogs, where real services would open windows of their own. Each says that it is only a test.</summary>
internal sealed class StandInLayer : ModalUI
{
    /// <summary>Asks a question and returns the index of the answer. The first is the main button; the back key gives the last.</summary>
    public Task<int> Ask(string title, string text, params IReadOnlyList<string> answers) =>
        Ask<int>(answer => new Dialog(title, text,
            [.. answers.Select((words, index) => new Button(words, index == 0 ? ButtonLook.Main : ButtonLook.Plain, () => answer(index)))]),
            answers.Count - 1);

    /// <summary>Shows an advertisement for some seconds; true when the reader has stayed to its end, however they close it then.</summary>
    public async Task<bool> ShowFilm(int seconds)
    {
        FilmCard film = null!;
        await Ask<bool>(close => film = new FilmCard(seconds, () => close(true)), true);
        return film.IsOver;
    }
}
