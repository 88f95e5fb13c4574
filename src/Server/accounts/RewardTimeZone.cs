using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// The time zone by which a player receives notifications, and the one that was requested to replace it. Rewards don't
/// depend on it: game days follow <see cref="GameDays"/> everywhere.
/// </summary>
sealed class RewardTimeZone
{
    const int TopicLetters = 32;
    const string Usual = "Asia/Seoul",
        TopicPrefix = "ontime_tz_";

    static readonly TimeSpan _rest = TimeSpan.FromDays(30);

    public string current = "",
        pending = "";

    /// <summary>
    /// When the requested zone takes effect, and when the next change may be requested; in milliseconds since 1970.
    /// </summary>
    public long effectiveAt,
        cooldownUntil;

    static bool IsKnown(string id) => TimeZoneInfo.TryFindSystemTimeZoneById(id, out _);

    /// <summary>Uses the time zone of the device at the first sign-in.</summary>
    public void Begin(string candidate)
    {
        if (current.Length == 0 && IsKnown(candidate))
            current = candidate;
    }

    /// <returns>False if the last change was too recent.</returns>
    public bool TryChange(string candidate, DateTimeOffset now)
    {
        if (!IsKnown(candidate))
            throw new RefusedException("INVALID_ARGUMENT", "There is no such time zone.");
        if (candidate == current && pending.Length == 0)
            return true;
        if (now.ToUnixTimeMilliseconds() < cooldownUntil)
            return false;
        pending = candidate;
        effectiveAt = NextDay(now).ToUnixTimeMilliseconds();
        cooldownUntil = (now + _rest).ToUnixTimeMilliseconds();
        return true;
    }

    public RewardTimeZoneStatusResponse ToResponse(DateTimeOffset now, bool isDone = true) =>
        new()
        {
            ok = isDone,
            current = current,
            pending = pending,
            effectiveAt = effectiveAt,
            cooldownUntil = cooldownUntil,
            canRequestChange = now.ToUnixTimeMilliseconds() >= cooldownUntil,
            fcmTopic =
                TopicPrefix
                + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(current)))[..TopicLetters],
            serverNow = now.ToUnixTimeMilliseconds(),
        };

    /// <summary>Switches to the requested zone once its time has come.</summary>
    public void Settle(DateTimeOffset now)
    {
        if (current.Length == 0)
            current = Usual;
        // The change was requested while the host's clock was ahead.
        if (cooldownUntil > (now + _rest).ToUnixTimeMilliseconds())
        {
            if (pending.Length > 0)
                effectiveAt = NextDay(now).ToUnixTimeMilliseconds();
            cooldownUntil = 0;
        }
        if (pending.Length > 0 && now.ToUnixTimeMilliseconds() >= effectiveAt)
        {
            current = pending;
            pending = "";
            effectiveAt = 0;
        }
    }

    /// <summary>The next midnight in the current zone.</summary>
    DateTimeOffset NextDay(DateTimeOffset now)
    {
        // Time zones are sometimes removed from the official list.
        if (!TimeZoneInfo.TryFindSystemTimeZoneById(current, out TimeZoneInfo? zone))
            zone = TimeZoneInfo.Utc;
        DateTime next = TimeZoneInfo.ConvertTime(now, zone).Date.AddDays(1);
        // If daylight saving begins at midnight, that midnight doesn't exist.
        while (zone.IsInvalidTime(next))
            next = next.AddMinutes(30);
        return new(next, zone.GetUtcOffset(next));
    }
}
