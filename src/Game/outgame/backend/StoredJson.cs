using Engine;

/// <summary>
/// Records that this device keeps as JSON: what the server has told, and requests that it hasn't settled yet.
/// </summary>
static class StoredJson
{
    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>
    /// Null when nothing is stored under the key, or nothing that can be read: players go on as if it weren't there.
    /// </summary>
    public static T? Read<T>(string key)
        where T : class
    {
        string text = Store.GetText(key);
        try
        {
            return text.Length == 0 ? null : Game.Own<WireJson>().Read<T>(text);
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[storage] {problem.Message}");
            return null;
        }
    }

    /// <summary>
    /// Writes the record to the disk at once. Returns false if the disk refuses that: it would be lost with this game.
    /// </summary>
    public static bool Write(string key, object record)
    {
        Store.SetText(key, Game.Own<WireJson>().Write(record));
        return Store.Flush();
    }

    /// <summary>Takes the record from the disk at once. False if the disk still has it.</summary>
    public static bool Delete(string key)
    {
        Store.Delete(key);
        return Store.Flush();
    }
}
