/// <summary>An enemy.</summary>
public partial class Enemy : Character
{
    /// <summary>Karma raises an enemy from the stats that it has here.</summary>
    public virtual void CaptureKarmaScalingBaseStats() { }
}
