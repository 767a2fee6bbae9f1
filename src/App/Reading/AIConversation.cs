using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// A talk between the reader, who types, and a character whom the service answers for. It takes the text box from the story
/// until the character has said its last word, and goes on with the same words another day if the reader leaves.
/// </summary>
internal sealed class AIConversation(Session session, AIChatRequest chat, ChatMessageType type, Action<string> onEmotion)
{
    private readonly string _preference = $"acht_{chat.CommandId}_{chat.Profile}";

    /// <summary>Ends with the line that the reader sends.</summary>
    private TaskCompletionSource<string> _typed = new();

    /// <summary>Ends with the tap that follows what the character has said.</summary>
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

    /// <summary>Gives the text box back; whatever is still answered counts no more.</summary>
    public void End()
    {
        if (!Active)
            return;
        Active = false;
        session.Player.Ui.SubmitHandler = null;
        // The story takes one such listener at a time: the next conversation would never hear of a tap.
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
