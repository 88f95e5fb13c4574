using System.Globalization;
using System.Text.RegularExpressions;

namespace OutGame.Boot;

/// <summary>
/// Versions are runs of digits, whatever stands between them: "1.10" is newer than "1.9", and "1.2" the same as
/// "1.2.0".
/// </summary>
static partial class StartupGateVersions
{
    /// <summary>Positive when the left one is newer.</summary>
    public static int Compare(string left, string right)
    {
        int[] one = Numbers(left),
            other = Numbers(right);
        for (int i = 0; i < Math.Max(one.Length, other.Length); i++)
            if (one.ElementAtOrDefault(i).CompareTo(other.ElementAtOrDefault(i)) is not 0 and var difference)
                return difference;
        return 0;
    }

    static int[] Numbers(string version) =>
        [
            .. Digits()
                .Matches(version)
                .Select(static run =>
                    int.TryParse(run.Value, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
                        ? number
                        : 0
                ),
        ];

    [GeneratedRegex("[0-9]+")]
    private static partial Regex Digits();
}
