using Engine;

/// <summary>
/// Records that this device keeps as JSON: what the server has told, and requests that it hasn't settled yet.
/// </summary>
static class StoredJson
{
    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>Null when nothing is stored under the key, or nothing that can be read.</summary>
    public static T? Read<T>(string key)
        where T : class
    {
        string text = Store.GetText(key);
        try
        {
            return text.Length == 0 ? null : Game.Own<WireJson>().Read<T>(text);
        }
        catch (WireJsonException)
        {
            return null;
        }
    }

    /// <summary>Writes the record to the disk at once.</summary>
    public static void Write(string key, object record)
    {
        Store.SetText(key, Game.Own<WireJson>().Write(record));
        Store.Flush();
    }
}
