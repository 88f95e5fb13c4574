using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>Where the device says that it is, by the name that every server knows.</summary>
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
