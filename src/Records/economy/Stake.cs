/// <summary>As many times the price of a run, for as many times its reward.</summary>
public sealed class Stake
{
    public int times = 1;

    /// <summary>How many stages the player must have cleared before.</summary>
    public int fromStage;

    /// <summary>Only for members of <see cref="Membership.Fullness"/>.</summary>
    public bool isForMembers;
}
