/// <summary>
/// Heals the hero whenever one of his cursed slots is cleansed.
/// </summary>
public sealed class KarmaPositiveHealOnCurseCleansedEffect : KarmaPositiveHealEffect
{
    protected override int NeededCurses => 1;

    public override void Begin(WorkingCard card)
    {
        EventManager events = EventManager.Instance;
        card.Listen(() => events.OnCursedSlotCleansed += Hear, () => events.OnCursedSlotCleansed -= Hear);

        void Hear(Player whose, int slot)
        {
            // The event names its player, and a slot of somebody else's heals nobody here.
            if (whose == card.Hero)
                Heal(whose);
        }
    }
}
