using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Where the services outside would open windows of their own, the stand-ins show plain cards that say what they are.</summary>
internal sealed class StandInLayer : ModalUI
{
    /// <summary>Asks with one of several answers, the first of which is the usual one; the back key gives the last.</summary>
    public Task<int> Ask(string title, string text, params IReadOnlyList<string> answers) =>
        Ask<int>(answer => new Dialog(title, text,
            [.. answers.Select((words, index) => new Button(words, index == 0 ? ButtonLook.Main : ButtonLook.Plain, () => answer(index)))]),
            answers.Count - 1);

    /// <summary>Shows an advertisement for some seconds; true when the reader has stayed to its end.</summary>
    public Task<bool> ShowFilm(int seconds) => Ask<bool>(answer => new FilmCard(seconds, answer), false);
}
