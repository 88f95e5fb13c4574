public sealed class KarmaPositiveHealOnCurseCleansedEffect : KarmaPositiveHealEffect
{
    protected override void Listen(Player hero)
    {
        if (EventManager.Instance is { } events)
            events.OnCursedSlotCleansed += Hear;
    }

    protected override void StopListening(Player hero)
    {
        if (EventManager.InstanceOrNone is { } events)
            events.OnCursedSlotCleansed -= Hear;
    }

    void Hear(Player? whose, int slot)
    {
        if (whose == Hero && whose is { CurrentHp: >= 1 })
            Heal();
    }
}
