namespace Storvane.Player.Tests.Ui;

/// <summary>Stands in for the application: it sells one option, "letter", and records what it is told.</summary>
internal sealed class Shop : IGameUIListener
{
    public List<string> Heard { get; } = [];
    public string? Backlog { get; set; }
    public Action? Purchase { get; private set; }

    public int GetQuestionPrice(string? purchaseId) => purchaseId == "letter" ? 30 : 0;

    public void PurchaseQuestion(string? purchaseId, Action onPurchased)
    {
        Heard.Add($"buy {purchaseId}");
        Purchase = onPurchased;
    }

    public string? GetBacklogText() => Backlog;

    public void OnTextBoxVisible(bool visible) => Heard.Add($"text {visible}");

    public void OnQuestionsVisible(bool visible) => Heard.Add($"questions {visible}");

    public void OnBacklogVisible(bool visible) => Heard.Add($"backlog {visible}");
}
