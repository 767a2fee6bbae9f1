namespace Storvane.Player;

/// <summary>What the story screen asks of the application and tells it.</summary>
public interface IGameUIListener
{
    /// <summary>The present price of an option; below 1 it is free, perhaps because it was bought before.</summary>
    int GetQuestionPrice(string? purchaseId);

    /// <summary>Buys an option. The continuation runs only after the purchase has succeeded.</summary>
    void PurchaseQuestion(string? purchaseId, Action onPurchased);

    /// <summary>The story's text so far.</summary>
    string? GetBacklogText();

    void OnTextBoxVisible(bool visible);

    void OnQuestionsVisible(bool visible);

    /// <summary>The story has to pause while the backlog is open.</summary>
    void OnBacklogVisible(bool visible);
}
