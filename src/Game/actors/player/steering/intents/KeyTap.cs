/// <summary>
/// The player leads the hero step by step, by keys, the pad or swipes. What is ahead may only be in the way, and
/// several taps together may lead out of the red.
/// </summary>
sealed record KeyTap(Direction Dir, Glance Glance) : BufferedTap(Dir, Glance)
{
    /// <summary>A hero who has stood still for so long isn't just passing by any more.</summary>
    const float StandSeconds = 0.4f;

    public override bool IsOneOfSeveralSteps => true;

    /// <summary>A step that can cut short his blow needn't wait.</summary>
    public override bool IsTooEarly(Player hero) =>
        !InputBufferSettings.Keeps(hero)
        && !(
            hero is { IsFreeToStep: true, ThisGrid: { } cell }
            && LeadsTo(cell) is { IsFree: true } next
            && !IsBlowTooLate(next)
        );

    public override bool IsBlowTooLate(Grid cell) => cell.IsFree && MissedFoe.WasOn(cell, Glance);

    public override void Use(IInteractable thing, Player hero)
    {
        if (thing.OpensInPassing || !hero.MoveSystem.HasMovedWithin(StandSeconds))
            thing.Interact(hero);
    }
}
