/// <summary>The blessing that an altar offers.</summary>
public sealed class AltarBlessOfferSave
{
    /// <summary>
    /// Since this version an offer holds its whole blessing; an older one is made anew from the item's id.
    /// </summary>
    public const int CurrentStateVersion = 1;

    public int stateVersion;
    public string? objectKey;
    public BlessSaveData? blessing;

    /// <summary>Taken or declined.</summary>
    public bool resolved;
    public bool fromPendingUnlockPool;
}
