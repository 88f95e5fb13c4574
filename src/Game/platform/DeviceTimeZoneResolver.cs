using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>The time zone of the device, by a name that every server knows, such as "Asia/Seoul".</summary>
public static class DeviceTimeZoneResolver
{
    public static bool TryGetTimeZoneId([NotNullWhen(true)] out string? timeZoneId)
    {
        TimeZoneInfo zone = Game.Current.Clock.LocalTimeZone;
        // Windows has names of its own.
        timeZoneId =
            zone.HasIanaId || !TimeZoneInfo.TryConvertWindowsIdToIanaId(zone.Id, out string? known) ? zone.Id : known;
        return !string.IsNullOrWhiteSpace(timeZoneId);
    }
}
