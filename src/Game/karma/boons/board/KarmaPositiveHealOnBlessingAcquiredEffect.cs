public sealed class KarmaPositiveHealOnBlessingAcquiredEffect : KarmaPositiveHealEffect
{
    protected override void Listen(Player hero)
    {
        if (hero.currentPlayerBlesses is { } owned)
            owned.onGetBlessingEvent += Hear;
    }

    protected override void StopListening(Player hero)
    {
        if (hero.currentPlayerBlesses is { } owned)
            owned.onGetBlessingEvent -= Hear;
    }

    void Hear(Player whose)
    {
        if (whose == Hero)
            Heal();
    }
}
