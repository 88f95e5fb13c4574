/// <summary>A star that takes its time to break.</summary>
sealed class StardustMode : KeyMode
{
    public override string Title => "UI_Dungeon_Stardust";
    public override BossLimit BossLimit => BossLimit.None;

    /// <summary>Astra's gifts open its levels.</summary>
    public override int OpenLevel =>
        Math.Max(1, Math.Max(Save.Server.stardustLevel, AstraManager.Instance.GetUnlockedStardustLevel()));
}
