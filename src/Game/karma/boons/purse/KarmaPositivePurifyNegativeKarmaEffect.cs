public sealed class KarmaPositivePurifyNegativeKarmaEffect : KarmaPositiveGiftEffect
{
    public override bool LiftsCurses => true;

    protected override bool IsWorthIt => KarmaManager.Instance.Cards.Curses.Count > 0;

    protected override void Give(Player hero) => KarmaManager.Instance.Cards.Purify(hero);
}
