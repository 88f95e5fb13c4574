using Engine;

public static partial class DailyService
{
    /// <summary>A season of gifts and how far the player is in it, as the server sees it.</summary>
    public class DailyGiftStatus
    {
        public string seasonId = "";

        /// <summary>The index of today's gift, from 0.</summary>
        public int currentDay;
        public string lastClaimDate = "";
        public List<int> claimedIndices = [];
        public bool canClaimToday;

        /// <summary>For each day, the amounts by kind of reward. Null when they aren't known.</summary>
        public List<Dictionary<string, int>>? seasonRewards;
        public string endDate = "";

        public int DayCount => seasonRewards?.Count ?? PlaceholderDays;

        /// <summary>Whether today's gift can still be taken.</summary>
        public bool HasGift => canClaimToday && currentDay < DayCount;

        /// <summary>Whether the season is over after its last gift. Any other begins anew.</summary>
        internal bool ComesOnce => Game.Of<Content>().Find<AttendanceSeason>(seasonId) is { newcomerDays: > 0 };

        /// <summary>Given to callers, who may change it.</summary>
        internal DailyGiftStatus Copy()
        {
            var copy = (DailyGiftStatus)MemberwiseClone();
            copy.claimedIndices = [.. claimedIndices];
            copy.seasonRewards = CopyOf(seasonRewards);
            return copy;
        }
    }

    public sealed class DailyGiftOverviewEntry : DailyGiftStatus
    {
        public int priority;
    }

    public sealed class ClaimDailyResponse
    {
        public bool ok;
        public string seasonId = "";
        public int day;
        public Dictionary<string, int> rewards = [];

        /// <summary>Why the claim was refused.</summary>
        public string reason = "";

        /// <summary>The answer was lost, so it isn't known whether the server has paid the gift.</summary>
        public bool isUnanswered;

        /// <summary>The season after the claim. Null when the server didn't tell it.</summary>
        public DailyGiftStatus? statusAfterClaim;
        public bool deliveredToMail;
    }
}
