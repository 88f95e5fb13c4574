public sealed class KarmaPositivePurifyNegativeKarmaEffect : KarmaPositiveEffect
{
    public override bool ReapplyOnRespawn => false;
    public override bool LiftsCurses => true;

    public override void Apply(Player player) => KarmaManager.Instance.Cards.Purify(player);
}
