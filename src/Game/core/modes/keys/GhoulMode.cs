/// <summary>The golden ghoul has to fall before his time is over.</summary>
sealed class GhoulMode : KeyMode
{
    public override BossLimit BossLimit => BossLimit.Loses;

    public override int LevelFrom(int chosen) => OpenLevel(GameModeType.GoldenGhoul, chosen);
}
