/// <summary>The hero can't charge his skill. Those who would have nothing left are spared.</summary>
public sealed class KarmaNegativeBlockActiveSkillEffect : KarmaNegativeEffect
{
    public override bool IsAvailableForPlayerType(PlayerType playerType) =>
        !KarmaManager.ShouldSuppressActiveSkillBlockFor(playerType);

    public override void Apply(Player player)
    {
        if (!IsAvailableForPlayerType(player.playerType) || KarmaManager.Instance is not { } karma)
            return;
        karma.RegisterActiveSkillUseBlock();
        karma.OnActiveSkillRefused += ShowNowAndThen;
    }

    public override void CleanUp(Player player)
    {
        if (IsAvailableForPlayerType(player.playerType) && KarmaManager.TryGetInstance(out KarmaManager? karma))
        {
            karma.UnregisterActiveSkillUseBlock();
            karma.OnActiveSkillRefused -= ShowNowAndThen;
        }
        base.CleanUp(player);
    }
}
