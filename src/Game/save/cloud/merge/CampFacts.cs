/// <summary>
/// The facts that decide what lies ready for the next run once the saves of two devices have met, whichever of them
/// goes on. <see cref="Handover.Camp"/> finds them out, and <see cref="ReadyGoods"/> does what they say.
/// </summary>
public readonly record struct CampFacts(CampSide Here, CampSide There)
{
    /// <summary>
    /// What was bought works in one run. So new goods count before all others, and those that both have had only until
    /// either has used them up. If both have new ones, those here replace the others, since he is here now.
    /// </summary>
    public bool AreGoodsFromHere => Here.Goods == Goods.New || Here.Goods == Goods.None && There.Goods != Goods.New;

    /// <summary>
    /// A run uses up the stones of resonance on its board, so the one of the device with a newer run counts. If both
    /// have a newer run, or neither has, the board with a stone does.
    /// </summary>
    public bool IsBoardFromHere => Here.HadRun == There.HadRun ? Here.HasStone || !There.HasStone : Here.HadRun;
}

/// <summary>What one of the two devices has for the next run.</summary>
/// <param name="HasNewBlessing">A blessing was paid for that the other device hasn't had.</param>
/// <param name="HasStone">A stone of resonance lies on the board.</param>
/// <param name="HadRun">A normal run has ended of which the other device doesn't know.</param>
public readonly record struct CampSide(Goods Goods, bool HasNewBlessing, bool HasStone, bool HadRun);

/// <summary>What Hazel has sold him for the next run.</summary>
public enum Goods
{
    /// <summary>Nothing lies ready: it is used up, or a run is using it up now.</summary>
    None,

    /// <summary>Both devices have had it.</summary>
    Shared,

    /// <summary>It was bought on this device, and the other one hasn't had it.</summary>
    New,
}
