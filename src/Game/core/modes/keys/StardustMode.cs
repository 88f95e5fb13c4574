/// <summary>A star that takes its time to break.</summary>
sealed class StardustMode : KeyMode
{
    public override BossLimit BossLimit => BossLimit.None;
}
