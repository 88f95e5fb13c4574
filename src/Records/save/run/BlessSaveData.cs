/// <summary>One blessing that the hero owns.</summary>
public sealed class BlessSaveData
{
    public string? instanceId;
    public int itemId;
    public int baseGrade;
    public List<BlessTag> activeTags = [];
    public float customStateValue;
    /// <summary>
    /// Its Record changes it in place, so a copied blessing needs a Clone of this, or both would
    /// share the maxima.
    /// </summary>
    public BlessingMaxHpRecoveryState? maxHpRecovery;
    public string sourceOfferKey = "";
    public bool fromKarmaShopResonanceGrant;
}
