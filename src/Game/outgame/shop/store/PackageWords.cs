namespace OutGame.IAP;

/// <summary>
/// Recognises the packages of servers that don't use the words of <see cref="StorePackage"/>, by parts of theirs. Our
/// own content may use no others, so nothing of it is guessed wrongly.
/// </summary>
static class PackageWords
{
    /// <summary>
    /// The category that a server means. "day" also counts inside a longer word, and the first one that is found
    /// decides. A word without any of these stays as it is.
    /// </summary>
    public static string CategoryOf(string told)
    {
        string word = Plain(told);
        return Has(word, "day", "daily", "일간") ? StorePackage.Daily
            : Has(word, "week", "주간") ? StorePackage.Weekly
            : Has(word, "month", "월간") ? StorePackage.Monthly
            : IsLimited(word) ? StorePackage.Limited
            : word;
    }

    /// <summary>True also for "daily_limited", which <see cref="CategoryOf"/> counts among the daily ones.</summary>
    public static bool IsLimited(string category) => Has(Plain(category), "limit", "starter", "한정");

    /// <summary>Whether a package is one of the three that are bought one after the other.</summary>
    public static bool IsStep(PackageEntry package) =>
        Has(Plain(package.Id), StorePackage.Step) || Has(Plain(package.Name), StorePackage.Step);

    /// <summary>Makes one word of "Step_Up", "step-up" and "step up".</summary>
    static string Plain(string word) =>
        word.Trim().ToLowerInvariant().Replace("_", "").Replace("-", "").Replace(" ", "");

    static bool Has(string word, params ReadOnlySpan<string> parts)
    {
        foreach (string part in parts)
            if (word.Contains(part, StringComparison.Ordinal))
                return true;
        return false;
    }
}
