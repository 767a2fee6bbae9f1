using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// A conversation in which the reader types and the service answers for a character. It uses the story's text box until the service ends
/// the conversation. If the reader leaves before that, the same conversation goes on the next time.
/// </summary>
internal sealed class AIConversation(Session session, AIChatRequest chat, ChatMessageType type, Action<string> onEmotion)
{
    private readonly string _preference = $"acht_{chat.CommandId}_{chat.Profile}";

    /// <summary>Completed by the line that the reader sends.</summary>
    private TaskCompletionSource<string> _typed = new();

    /// <summary>Completed by a tap once the reader has read what the character said.</summary>
    private TaskCompletionSource _read = new();

    /// <summary>True while the text box belongs to it.</summary>
    public bool Active { get; private set; }

    /// <summary>Takes turns until the end and gives the character's verdict; null when the story has gone elsewhere meanwhile.</summary>
    public async Task<bool?> Run()
    {
        var id = session.Preferences.GetText(_preference);
        if (id == "")
        {
            id = Guid.NewGuid().ToString("N");
            Remember(id);
        }
        Active = true;
        while (Active)
        {
            var reply = await Ask(id);
            if (!Active)
                break;
            await Say(reply);
            if (!Active || !reply.Finished)
                continue;
            Remember("");
            End();
            return reply.YesNo;
        }
        return null;
    }

    /// <summary>Gives the text box back to the story. An answer that is still on its way is ignored.</summary>
    public void End()
    {
        if (!Active)
            return;
        Active = false;
        session.Player.Ui.SubmitHandler = null;
        // The story has only one such listener at a time. If this one stayed, the next conversation would get no taps.
        session.Player.Engine.UnregisterExtraInput(OnTap);
        _read.TrySetResult();
    }

    /// <summary>Lets the reader type until the service has an answer.</summary>
    private async Task<AIChatMessage> Ask(string conversationId)
    {
        ShowPrompt();
        while (true)
        {
            _typed = new TaskCompletionSource<string>();
            var line = await _typed.Task;
            if (line == "")
            {
                await session.Loading.ShowPopup(null, new LocalizedText("TXT_INPUT_REQUIRED"));
                continue;
            }
            AIChatMessage? reply = null;
            if (await session.Loading.Try(async () => reply = await session.Client.RequestAIChat(
                    conversationId, chat.CommandId ?? "", chat.Profile, type, chat.Affection, line, session.Ended)))
                return reply!;
        }
    }

    /// <summary>The field shows the prompt until the reader begins to type.</summary>
    private void ShowPrompt()
    {
        session.Player.Ui.SubmitHandler = line => _typed.TrySetResult(line.Trim());
        session.Player.Ui.SetTextBoxVisible(true);
        session.Player.Ui.SetText(null, chat.Text);
    }

    /// <summary>Shows what the character says until the next tap.</summary>
    private async Task Say(AIChatMessage reply)
    {
        var ui = session.Player.Ui;
        var text = reply.Message ?? "";
        if (session.Player.Engine.Variables.TryGetValue("player", out var player))
            text = text.Replace("[MC]", player);
        ui.SubmitHandler = null;
        ui.SetTextBoxVisible(true);
        ui.SetText(chat.Name, text);
        if (!string.IsNullOrEmpty(reply.Emotion))
            onEmotion(reply.Emotion);

        _read = new TaskCompletionSource();
        session.Player.Engine.RegisterExtraInput(OnTap);
        await _read.Task;
    }

    private bool OnTap(Tap tap)
    {
        session.Player.Engine.UnregisterExtraInput(OnTap);
        _read.TrySetResult();
        return true;
    }

    private void Remember(string id)
    {
        session.Preferences.Set(_preference, id);
        session.Preferences.Save();
    }
}
