using Engine;

/// <summary>Tells when the player has more or fewer keys for special modes, of whatever kind.</summary>
sealed class ModeKeys
{
    public ModeKeys()
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnGoldenKeyChanged += Tell;
        purse.OnDimensionKeyChanged += Tell;
        purse.OnRootKeyChanged += Tell;
    }

    public event Action? Changed;

    void Tell(int count) => Changed.Tell("modes");
}
