namespace Storvane.Service;

/// <summary>The service's operations by their six-digit codes. An answer stands in the reply under the same code.</summary>
public static class ApiCodes
{
    public const string Account = "010001";
    public const string PackageUrl = "010003";
    public const string PromotedDramas = "010004";
    public const string Notice = "010005";
    public const string ClientConfig = "010006";
    public const string AdBonus = "010007";
    public const string Triggers = "010008";

    public const string Analytics = "011002";
    public const string ChapterEvent = "011003";
    public const string ErrorReport = "011004";
    public const string LogReport = "011005";
    public const string VolumeReport = "011006";

    public const string BareCall = "012001";
    public const string StatusOnly = "012002";
    public const string AssetCount = "012003";
    public const string StringList = "012004";

    public const string MinigameStart = "013001";
    public const string MinigameAdBonus = "013002";
    public const string MinigameStatus = "013003";

    public const string Drama = "020001";
    public const string Resources = "020002";
    public const string DramaCatalogue = "020004";
    public const string DramaSearch = "020005";
    public const string DramaManifests = "020007";

    public const string DailyRuby = "040002";

    public const string UserStatus = "050001";
    public const string SaveProgress = "050004";
    public const string Saves = "050005";
    public const string ResetProgress = "050006";
    public const string SetLanguage = "050007";
    public const string ChapterPosition = "050008";
    public const string RestartChapter = "050009";
    public const string TicketRefill = "050011";
    public const string Nicknames = "050014";
    public const string SaveNickname = "050015";
    public const string ChapterEnd = "050017";
    public const string VideoBonus = "050018";
    public const string JumpToChapter = "050019";

    public const string StoreProducts = "060001";
    public const string Exchanges = "060002";
    public const string ShopProduct = "060003";
    public const string Exchange = "060004";
    public const string PurchaseReceipt = "060005";
    public const string Purchase = "060006";
    public const string PurchaseCompletion = "060008";

    public const string Languages = "070001";
    public const string Texts = "070002";

    public const string LocalProducts = "080001";
    public const string LocalPurchase = "080002";

    public const string Chat = "090001";

    // Codes of operations that the player never uses.
    public const string Reserved011001 = "011001";
    public const string Reserved020003 = "020003";
    public const string Reserved020006 = "020006";
    public const string Reserved030001 = "030001";
    public const string Reserved030002 = "030002";
    public const string Reserved030003 = "030003";
    public const string Reserved040001 = "040001";
    public const string Reserved050002 = "050002";
    public const string Reserved050003 = "050003";
    public const string Reserved050010 = "050010";
    public const string Reserved050012 = "050012";
    public const string Reserved050013 = "050013";
    public const string Reserved050016 = "050016";
}
