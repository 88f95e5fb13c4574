using Engine;
using OutGame.Backend;

/// <summary>Something that <see cref="ServerScreen"/> lets one take.</summary>
public sealed class ClaimRow : Component
{
    public required Image icon;
    public required Text amount,
        title,
        below;
    public required Button take;
    public required Text label;

    ServerClaim _claim = null!; // Shown before it can be taken.
    ServerClaim? _tried;
    int _looksSinceTry;
    bool _wasRefused;

    public void Show(ServerClaim claim)
    {
        _claim = claim;
        icon.picture = ExchangeGoods.PictureOf(claim.Gift);
        amount.Value = claim.Count > 1 ? $"{claim.Count}" : "";
        title.Value = claim.Title;
        FollowTry(claim);
        below.Value = _wasRefused ? Game.Of<Texts>().Get("server.refused") : claim.About;
        Show(claim.State);
    }

    protected override void Created() =>
        take.Clicked += () =>
        {
            // Until the server is asked again.
            Show(ClaimState.UnderWay);
            _tried = _claim;
            _looksSinceTry = 0;
            _claim.Take();
        };

    /// <summary>A claim was refused when it lies there again, unchanged.</summary>
    void FollowTry(ServerClaim claim)
    {
        _wasRefused = false;
        if (_tried is not { } tried)
            return;
        _looksSinceTry++;
        // The first look after the try may have begun before it, and tells nothing.
        if (_looksSinceTry == 1 || claim.State == ClaimState.UnderWay)
            return;
        // Each look makes a method of its own for the same claim.
        _wasRefused = claim with { Take = tried.Take } == tried;
        if (!_wasRefused)
            _tried = null;
    }

    void Show(ClaimState state)
    {
        take.isPressable = state == ClaimState.Open;
        label.Show(
            state switch
            {
                ClaimState.UnderWay => "server.under_way",
                ClaimState.Taken => "server.taken",
                _ => "server.take",
            }
        );
    }
}
