/// <summary>
/// What the account has read before, on any of its devices. Whatever is told only once, or a few times, asks here, and
/// is kept under the key of its words.
/// </summary>
static class ToldBefore
{
    static Dictionary<string, int> Known => SaveLoadDataManager.Instance.Local.shownIntroductions;

    public static bool Has(string key) => Times(key) > 0;

    public static int Times(string key) => Known.GetValueOrDefault(key);

    public static void Keep(string key) => Known[key] = Times(key) + 1;

    /// <summary>False when it was told before.</summary>
    public static bool TryKeep(string key) => Known.TryAdd(key, 1);
}
