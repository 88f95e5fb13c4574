/// <summary>The hero can't charge his skill. Heroes who would have nothing left without it are spared.</summary>
public sealed class KarmaNegativeBlockActiveSkillEffect : KarmaNegativeEffect
{
    public override bool IsAvailableForPlayerType(PlayerType playerType) =>
        !KarmaManager.ShouldSuppressActiveSkillBlockFor(playerType);

    public override void Begin(WorkingCard card)
    {
        if (!IsAvailableForPlayerType(card.Hero.playerType))
            return;
        card.TuneRun(static run => run.IsActiveSkillBlocked = true);
        KarmaManager karma = KarmaManager.Instance;
        card.Listen(
            () => karma.OnActiveSkillRefused += card.ShowNowAndThen,
            () => karma.OnActiveSkillRefused -= card.ShowNowAndThen
        );
    }
}
