using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// The time zone in which a player gets his notices, and the one that he has asked for instead. His days are counted by
/// <see cref="GameDays"/>, wherever he lives.
/// </summary>
sealed class RewardTimeZone
{
    const int TopicLetters = 32;
    const string Usual = "Asia/Seoul",
        TopicPrefix = "ontime_tz_";

    static readonly TimeSpan _rest = TimeSpan.FromDays(30);

    public string current = "",
        pending = "";

    /// <summary>In milliseconds since 1970, as is the end of the rest after a change.</summary>
    public long effectiveAt,
        cooldownUntil;

    static bool IsKnown(string id) => id.Length > 0 && TimeZoneInfo.TryFindSystemTimeZoneById(id, out _);

    /// <summary>The first sign-in takes the device's own time zone.</summary>
    public void Begin(string candidate)
    {
        if (current.Length == 0 && IsKnown(candidate))
            current = candidate;
    }

    /// <returns>False when it is too early for another change.</returns>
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

    /// <summary>Moves the player when his day has come.</summary>
    public void Settle(DateTimeOffset now)
    {
        if (current.Length == 0)
            current = Usual;
        // The player has asked while the clock was ahead.
        if (cooldownUntil > (now + _rest).ToUnixTimeMilliseconds())
        {
            effectiveAt = pending.Length > 0 ? NextDay(now).ToUnixTimeMilliseconds() : 0;
            cooldownUntil = 0;
        }
        if (pending.Length > 0 && now.ToUnixTimeMilliseconds() >= effectiveAt)
        {
            current = pending;
            pending = "";
            effectiveAt = 0;
        }
    }

    /// <summary>The day that has begun ends where it began, or somebody would live through it twice.</summary>
    DateTimeOffset NextDay(DateTimeOffset now)
    {
        // A zone can be given up by those who keep the list.
        if (!TimeZoneInfo.TryFindSystemTimeZoneById(current, out TimeZoneInfo? zone))
            zone = TimeZoneInfo.Utc;
        DateTime next = TimeZoneInfo.ConvertTime(now, zone).Date.AddDays(1);
        // Where summer begins at midnight, that day has no first hour.
        while (zone.IsInvalidTime(next))
            next = next.AddMinutes(30);
        return new(next, zone.GetUtcOffset(next));
    }
}
