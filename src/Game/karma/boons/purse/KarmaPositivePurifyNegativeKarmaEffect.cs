public sealed class KarmaPositivePurifyNegativeKarmaEffect : KarmaPositiveGiftEffect
{
    public override bool LiftsCurses => true;

    protected override void Give(Player hero) => KarmaManager.Instance.Cards.Purify(hero);
}
