using Engine;
using OutGame.Auth;

/// <summary>The account's best result for each song and difficulty, as far as it was played on this device.</summary>
public static class MoonCollectLocalRecords
{
    const string KeyStart = "MoonCollect.LocalRecords.v1.";

    public static Record Load(string songId, int difficulty)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = KeyOf(songId, difficulty),
            own = OwnKey(key);
        // Older versions had one record for all accounts. Whoever looks at it first takes it over.
        if (!store.Has(own) && store.GetText(key) is { Length: > 0 } old)
        {
            store.Delete(key);
            store.SetText(own, old);
        }
        return StoredJson.Read<Record>(own) ?? new();
    }

    /// <summary>Keeps the result if it has a better score than before, or the first full combo.</summary>
    /// <returns>Whether there is a new record.</returns>
    public static bool SaveCompletedRun(string songId, int difficulty, MoonCollectRhythmRun? run)
    {
        if (run is not { Practice: false, Completed: true, Failed: false })
            return false;
        Record record = Load(songId, difficulty);
        if (record.hasRecord && record.bestScore >= run.Score && (record.fullComboAchieved || !run.FullCombo))
            return false;
        record.hasRecord = true;
        record.bestScore = Math.Max(record.bestScore, run.Score);
        record.fullComboAchieved |= run.FullCombo;
        StoredJson.Write(OwnKey(KeyOf(songId, difficulty)), record);
        return true;
    }

    static string OwnKey(string key) => AuthRuntimeContext.Uid is { Length: > 0 } uid ? $"{key}.{uid}" : key;

    static string KeyOf(string songId, int difficulty)
    {
        if (string.IsNullOrWhiteSpace(songId))
            throw new ArgumentException("곡 ID가 필요합니다.", nameof(songId));
        if (difficulty is < 1 or > MoonCollectDifficulty.MaxLevel)
            throw new ArgumentOutOfRangeException(nameof(difficulty));
        return $"{KeyStart}{Uri.EscapeDataString(songId)}.{difficulty}";
    }

    public sealed class Record
    {
        public bool hasRecord;
        public int bestScore;
        public bool fullComboAchieved;
    }
}
