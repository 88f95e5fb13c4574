/// <summary>The hero can't charge his skill. Heroes who would have nothing left without it are spared.</summary>
public sealed class KarmaNegativeBlockActiveSkillEffect : KarmaNegativeEffect
{
    public override bool IsAvailableForPlayerType(PlayerType playerType) =>
        !KarmaManager.ShouldSuppressActiveSkillBlockFor(playerType);

    public override void Apply(Player player)
    {
        if (!IsAvailableForPlayerType(player.playerType))
            return;
        KarmaManager karma = KarmaManager.Instance;
        karma.RegisterActiveSkillUseBlock();
        karma.OnActiveSkillRefused += ShowNowAndThen;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager karma = KarmaManager.Instance;
        if (IsAvailableForPlayerType(player.playerType))
        {
            karma.UnregisterActiveSkillUseBlock();
            karma.OnActiveSkillRefused -= ShowNowAndThen;
        }
        base.CleanUp(player);
    }
}
