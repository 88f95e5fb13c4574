/// <summary>The board can be rearranged anywhere, and at once.</summary>
public sealed class KarmaPositiveBlessRearrangeSanctuaryEffect : KarmaPositiveEffect
{
    public override void Apply(Player player)
    {
        Reapply(player);
        PopupCanvasManager.Instance.OpenBlessRearrange();
    }

    /// <summary>Gives the permission again, and leaves the board closed.</summary>
    public override void Reapply(Player player) => KarmaRuntimeModifiers.CanOpenBlessRearrangeAnywhere = true;

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.CanOpenBlessRearrangeAnywhere = false;
        base.CleanUp(player);
    }
}
