using OutGame.Backend;

/// <summary>
/// What an entry into a special mode costs, whether the player can pay that, and how it is taken. As it stands, the
/// entry is free. A mode for keys has a <see cref="KeyPrice"/>.
/// </summary>
public class EntryPrice
{
    /// <summary>The button names so many keys; 0 for none.</summary>
    public virtual int Keys => 0;

    /// <summary>The key of the text that says what the player lacks. Null if he can pay.</summary>
    public virtual string? Shortage => null;

    public static EntryPrice Of(ModeEntryWish wish) =>
        SpecialMode.Of(wish.Mode) is KeyMode ? new KeyPrice(wish)
        : wish.Entry.costType == EventModeData.ResourceCostType.None ? new EntryPrice()
        : new CustomPrice(wish);

    /// <returns>
    /// The fee is null when nothing was paid. Then <see cref="Refusals.TellUnpaid"/> tells the refusal, which is null
    /// without an answer.
    /// </returns>
    internal virtual Task<(ModeFee? Fee, string? Refusal)> Pay() =>
        Task.FromResult<(ModeFee?, string?)>((new ModeFee(), ""));
}
