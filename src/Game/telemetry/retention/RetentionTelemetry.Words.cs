using Engine;

namespace OutGame.Analytics;

/// <summary>What the game's own values are called in events.</summary>
public static partial class RetentionTelemetry
{
    public static string MapModeToContent(GameModeType mode) =>
        mode switch
        {
            GameModeType.Normal => RtContent.Campaign,
            GameModeType.Classic => RtContent.Challenge,
            GameModeType.GoldenGhoul => RtContent.GoldenGhoul,
            GameModeType.Tutorial => RtContent.Other,
            GameModeType.BorderBlockade => RtContent.BorderBlockade,
            GameModeType.StoneDaily => RtContent.HiddenMine,
            _ => RtContent.KeyDungeon,
        };

    /// <summary>Finds the reward of which there is most.</summary>
    /// <param name="count">How many kinds there are.</param>
    public static bool TryPickPrimaryReward(
        IEnumerable<(string? ResourceId, int Amount)>? rewards,
        out string? resourceId,
        out int amount,
        out int count
    )
    {
        resourceId = null;
        amount = 0;
        count = 0;
        foreach ((string? id, int much) in rewards ?? [])
        {
            if (string.IsNullOrEmpty(id))
                continue;
            count++;
            if (resourceId is null || much > amount)
            {
                resourceId = id;
                amount = much;
            }
        }
        return resourceId is not null;
    }

    /// <summary>How much the player has of that resource; null when it isn't in his purse.</summary>
    public static long? ReadWalletAmount(string resourceId) =>
        Guard(
            () =>
            {
                if (resourceId == UntoldChanges.Satiety)
                    return WalletManager.Instance.Satiety;
                if (AccountItems.Find(resourceId) is not { } known)
                    return null;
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
                float seconds = UserCurrencyManager.Instance.RemainingRegenTime;
                if (seconds <= 0 || !float.IsFinite(seconds))
                    return (long?)null;
                return Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds() + (long)(seconds * 1000.0);
            },
            nameof(ReadSatietyNextRegenAtMs),
            fallback: null
        );
}
