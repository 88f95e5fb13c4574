public sealed class KarmaPositiveHealOnBlessingAcquiredEffect : KarmaPositiveHealEffect
{
    public override void Apply(Player player)
    {
        player.currentPlayerBlesses.onGetBlessingEvent += Heal;
    }

    public override void CleanUp(Player player)
    {
        player.currentPlayerBlesses.onGetBlessingEvent -= Heal;
        base.CleanUp(player);
    }
}
