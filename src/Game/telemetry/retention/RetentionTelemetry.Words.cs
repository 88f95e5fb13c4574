namespace OutGame.Analytics;

/// <summary>What events call a mode, and which reward they name when there are several.</summary>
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

    /// <summary>What events call a part of the game that was just opened to the player.</summary>
    /// <param name="prefsKey">The key under which the game remembers that it was opened.</param>
    public static string MapContentUnlockKey(string? prefsKey)
    {
        string key = prefsKey?.ToLowerInvariant() ?? "";
        return key.Contains("secret_mine") ? RtContent.HiddenMine
            : key.Contains("stone") ? RtContent.Stone
            : key.Contains("chapter2") ? RtContent.Campaign
            : key.Contains("challenge") || key.Contains("stage3") ? RtContent.Challenge
            : key.Contains("stage10") ? RtContent.Campaign
            : key.Contains("astra") ? RtContent.Astra
            : RtContent.Other;
    }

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
}
