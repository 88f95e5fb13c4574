using Engine;
using OutGame.Backend;

/// <summary>A row of <see cref="ServerScreen"/>: something that the account can take.</summary>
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
            // Shown until the server is asked again.
            Show(ClaimState.UnderWay);
            _tried = _claim;
            _looksSinceTry = 0;
            _claim.Take();
        };

    /// <summary>If a claim is there again, unchanged, after it was tried, the server has refused it.</summary>
    void FollowTry(ServerClaim claim)
    {
        _wasRefused = false;
        if (_tried is not { } tried)
            return;
        _looksSinceTry++;
        // The first look after the try may have begun before it, and tells nothing.
        if (_looksSinceTry == 1 || claim.State == ClaimState.UnderWay)
            return;
        // Take is another delegate after each look, so it is left out of the comparison.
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
