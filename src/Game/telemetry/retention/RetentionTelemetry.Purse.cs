using Engine;

namespace OutGame.Analytics;

/// <summary>What events tell of the player's purse.</summary>
public static partial class RetentionTelemetry
{
    /// <summary>How much the player has of that resource; null when it isn't in his purse.</summary>
    public static long? ReadWalletAmount(string resourceId) =>
        Guard(
            () =>
            {
                if (resourceId == UntoldChanges.Satiety)
                    return UserCurrencyManager.Instance.Satiety;
                if (AccountItems.Find(resourceId) is not { } known)
                    return null;
                // Catalyst stones lie in the bag, but summons are paid with them.
                bool isInPurse =
                    known.Place is ItemPlace.Wallet or ItemPlace.Keys || known.Item == ItemIDType.PickupCatalystStone;
                return isInPurse ? ItemManager.Instance.GetItemCount(known.Item) : (long?)null;
            },
            nameof(ReadWalletAmount),
            fallback: null
        );

    /// <summary>When the next satiety grows back; null when the player is full.</summary>
    public static long? ReadSatietyNextRegenAtMs() =>
        Guard(
            static () =>
            {
                float seconds = UserCurrencyManager.Instance.Stamina.Countdown.SecondsLeft;
                if (seconds <= 0 || !float.IsFinite(seconds))
                    return (long?)null;
                return Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds() + (long)(seconds * 1000.0);
            },
            nameof(ReadSatietyNextRegenAtMs),
            fallback: null
        );
}
