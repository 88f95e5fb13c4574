public sealed class KarmaPositiveHealOnBlessingAcquiredEffect : KarmaPositiveHealEffect
{
    protected override void Listen(Player hero)
    {
        hero.currentPlayerBlesses.onGetBlessingEvent += Hear;
    }

    protected override void StopListening(Player hero)
    {
        hero.currentPlayerBlesses.onGetBlessingEvent -= Hear;
    }

    void Hear(Player whose)
    {
        if (whose == Hero)
            Heal();
    }
}
