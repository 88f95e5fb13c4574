using Engine;
using OutGame.Backend;

/// <summary>
/// The gems of the account. A gift is counted as soon as the player taps it, before the server has paid it. If the
/// server refuses it the number counts down again; if it pays another sum the number is corrected without an animation.
/// </summary>
public sealed class StarGemCount : Component
{
    public required AnimatedCurrencyDisplay value;

    int _owned,
        _coming;

    protected override void Enabled()
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnStarGemChanged += Show;
        _owned = purse.StarGem;
        _coming = ClaimPendingOverlay.GetPendingStarGem();
        value.SetValueInstant(_owned + _coming);
    }

    protected override void Disabled() => UserCurrencyManager.Instance.OnStarGemChanged -= Show;

    void Show(int owned)
    {
        int before = _owned + _coming;
        int coming = ClaimPendingOverlay.GetPendingStarGem();
        bool isPaid = coming < _coming && owned > _owned;
        (_owned, _coming) = (owned, coming);
        if (owned + coming == before)
            return;
        if (isPaid)
            value.SetValueInstant(owned + coming);
        else
            value.AnimateTo(owned + coming);
    }
}
