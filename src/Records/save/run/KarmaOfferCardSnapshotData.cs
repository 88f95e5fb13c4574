/// <summary>One card of an offer.</summary>
public sealed class KarmaOfferCardSnapshotData
{
    public string positiveEffectId = "";
    public string negativeEffectId = "";
    public int grade;
    public int negativeDurationFloors;

    /// <summary>The blessing that comes with the card; 0 for none.</summary>
    public int rewardBlessItemId;
    public List<string> rewardBlessTags = [];
}
