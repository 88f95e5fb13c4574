/// <summary>The golden ghoul has to fall before his time is over.</summary>
sealed class GhoulMode : KeyMode
{
    public override string Title => "UI_GoldenGhoulHideout_Name";
    public override BossLimit BossLimit => BossLimit.Loses;
    public override float? BossSeconds => BossClock.LimitOfGoldenGhoul;

    public override int OpenLevel => EventModeData.GetGoldenGhoulMaxChallengeLevelFromClears(Save.Server);
    public override int LastLevel => EventModeData.GoldenGhoulMaxLevel;

    public override int LevelFrom(int chosen) => chosen < 1 ? OpenLevel : Math.Min(chosen, OpenLevel);
}
