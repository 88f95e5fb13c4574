/// <summary>
/// The facts that decide what is brought along from the camp here into the camp of another device, where it replaces
/// what lies ready for the next run. <see cref="Handover.Camp"/> finds them out.
/// </summary>
/// <param name="HasGoods">Something lies ready here that Hazel has sold him.</param>
/// <param name="AreGoodsKnown">The other device has had the same goods from here, or knows that there are none.</param>
/// <param name="HasNewBlessing">A blessing was paid for here that the other device hasn't had.</param>
/// <param name="HasStone">A stone of resonance lies on the board here.</param>
/// <param name="HasStoneThere">One lies on the other device's board.</param>
/// <param name="HadRun">A run here has used up all goods since the other device heard of them.</param>
/// <param name="HadRunThere">A run there has.</param>
public readonly record struct CampFacts(
    bool HasGoods,
    bool AreGoodsKnown,
    bool HasNewBlessing,
    bool HasStone,
    bool HasStoneThere,
    bool HadRun,
    bool HadRunThere
)
{
    /// <summary>
    /// Goods that the other device has had may be used up there, so they don't come back. If none lie here, they were
    /// used up here, and those there must go, too. But what was bought there after a run stays.
    /// </summary>
    public bool BringsGoods => HasGoods ? !AreGoodsKnown || HadRun : !AreGoodsKnown && !HadRunThere;

    /// <summary>Whether a run there has used up the goods that lie ready here, too.</summary>
    public bool AreGoodsUsedThere => HasGoods && !BringsGoods && HadRunThere;

    /// <summary>
    /// A run uses up the stones of resonance on its board, so the one of the device with a newer run counts. If both
    /// have a newer run, or neither has, the board with a stone does.
    /// </summary>
    public bool BringsBoard => HadRun == HadRunThere ? HasStone || !HasStoneThere : HadRun;

    public bool BringsBlessings => HasNewBlessing || HadRun;
}
