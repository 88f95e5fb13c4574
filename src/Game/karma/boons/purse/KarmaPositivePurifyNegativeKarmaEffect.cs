public sealed class KarmaPositivePurifyNegativeKarmaEffect : KarmaPositiveGiftEffect
{
    public override bool LiftsCurses => true;

    /// <summary>What a curse has taken once and for all doesn't come back.</summary>
    protected override bool IsWorthIt =>
        KarmaManager.Instance.Cards.Curses.Any(static curse =>
            KarmaManager.Instance.GetEffectById(curse) is { ReapplyOnRespawn: true }
        );

    protected override void Give(Player hero) => KarmaManager.Instance.Cards.Purify(hero);
}
