/// <summary>The karma cards that were offered at one level, and what became of them.</summary>
public sealed class KarmaOfferSnapshotData
{
    public int karmaLevel;
    public string offerKey = "";
    public string cardsHash = "";
    public string catalogVersion = "";
    public string algorithmVersion = "";
    public List<KarmaOfferCardSnapshotData> cards = [];

    /// <summary>-1 until a card is chosen.</summary>
    public int selectedIndex = -1;
    public bool selectionSkipped;
    public bool rewardBlessDelivered;

    public bool IsUsable => karmaLevel >= 1 && offerKey.Length > 0 && cards.Count > 0;

    public bool IsResolved => selectionSkipped || selectedIndex >= 0;
}
