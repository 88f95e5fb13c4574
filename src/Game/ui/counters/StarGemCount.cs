using Engine;
using OutGame.Backend;

/// <summary>
/// The gems of the account. A gift counts up with the tap, and a refused one is seen to go again; when the server pays
/// another sum than the screen had promised, the number becomes the true one without a word.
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
        int promised = _coming;
        int coming = ClaimPendingOverlay.GetPendingStarGem();
        bool isPaid = coming < promised && owned > _owned;
        (_owned, _coming) = (owned, coming);
        if (owned + coming == before)
            return;
        if (isPaid)
            value.SetValueInstant(owned + coming);
        else
            value.AnimateTo(owned + coming);
    }
}
