namespace OutGame.IAP;

/// <summary>How long an offer still lasts. Its time runs only once the player has seen it.</summary>
public static class LimitedPackageRemainTimeUtil
{
    /// <summary>Zero or less for an offer that is over. False for one that has no end.</summary>
    public static bool TryGetRemaining(PackageEntry entry, out TimeSpan remaining)
    {
        remaining = default;
        if (entry.Limited is not { unlimitedTime: false } times)
            return false;
        int hours = times.purchaseWindowHoursAfterFirstSeen;
        if (times.expiresAt < 1 && hours < 1)
            return false;
        long now = LimitedPackageCampService.GetServerNowEpochMs();
        remaining =
            times.expiresAt > 0 ? TimeSpan.FromMilliseconds(times.expiresAt - now)
            : times.firstSeenAt > 0 ? TimeSpan.FromMilliseconds(times.firstSeenAt - now) + TimeSpan.FromHours(hours)
            : TimeSpan.FromHours(hours);
        return true;
    }

    /// <summary>
    /// Rounds up to whole hours, but not to days: "1 day, 24 hours" is possible. A part of a second doesn't count.
    /// </summary>
    public static bool TryGetPopupRemainDaysHours(PackageEntry entry, out int days, out int displayHours)
    {
        days = 0;
        displayHours = 0;
        if (!TryGetRemaining(entry, out TimeSpan remaining))
            return false;
        if (remaining > TimeSpan.Zero)
        {
            days = remaining.Days;
            displayHours = remaining.Hours + (remaining is { Minutes: 0, Seconds: 0 } ? 0 : 1);
        }
        return true;
    }
}
