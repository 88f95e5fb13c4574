using Engine;

/// <summary>Something that <see cref="ServerScreen"/> lets one take.</summary>
public sealed class ClaimRow : Component
{
    public required Image icon;
    public required Text amount, title, below;
    public required Button take;
    public required Text label;

    ServerClaim? _claim;

    public void Show(ServerClaim claim)
    {
        _claim = claim;
        icon.picture = DataManager.Instance?.ItemDB?.GetItemByID((int)claim.Gift)?.itemIcon;
        amount.Value = claim.Count > 1 ? $"{claim.Count}" : "";
        (title.Value, below.Value) = (claim.Title, claim.About);
        Show(claim.State);
    }

    protected override void Created() => take.Clicked += () =>
    {
        // Until the server is asked again.
        Show(ClaimState.UnderWay);
        _claim?.Take();
    };

    void Show(ClaimState state)
    {
        take.isPressable = state == ClaimState.Open;
        label.Show(state switch { ClaimState.UnderWay => "server.under_way", ClaimState.Taken => "server.taken", _ => "server.take" });
    }
}
