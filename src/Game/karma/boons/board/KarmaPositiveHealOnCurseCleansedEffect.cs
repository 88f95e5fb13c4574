public sealed class KarmaPositiveHealOnCurseCleansedEffect : KarmaPositiveHealEffect
{
    protected override void Listen(Player hero)
    {
        EventManager.Instance.OnCursedSlotCleansed += Hear;
    }

    protected override void StopListening(Player hero)
    {
        EventManager.Instance.OnCursedSlotCleansed -= Hear;
    }

    void Hear(Player whose, int slot)
    {
        if (whose == Hero && whose.CurrentHp >= 1)
            Heal();
    }
}
