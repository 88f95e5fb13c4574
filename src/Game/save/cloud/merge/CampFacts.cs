/// <summary>
/// What two devices have for the next run when their saves meet. <see cref="Handover.Camp"/> finds it out, and
/// <see cref="ReadyGoods"/> puts it together.
/// </summary>
public readonly record struct CampFacts(CampSide Here, CampSide There);

/// <summary>What one of the two devices has for the next run.</summary>
/// <param name="Goods">What Hazel has sold him, without the stones.</param>
/// <param name="Stones">The stones of resonance, also those on the board of the camp.</param>
/// <param name="NewBlessings">Those that were paid for, and that the other device hasn't had.</param>
public readonly record struct CampSide(Goods Goods, Goods Stones, IReadOnlyList<int> NewBlessings);

/// <summary>What was bought works in one run.</summary>
public enum Goods
{
    /// <summary>Nothing lies ready: it is used up, or a run is using it up now.</summary>
    None,

    /// <summary>Both devices have had it.</summary>
    Shared,

    /// <summary>It was bought on this device, and the other one hasn't had it.</summary>
    New,
}
