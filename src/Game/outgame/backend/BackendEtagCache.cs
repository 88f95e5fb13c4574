using Engine;

namespace OutGame.Backend;

/// <summary>Which version of the save the server has seen last.</summary>
public static class BackendEtagCache
{
    internal const string Key = "save_etag";

    public static void UpdateLocal(string? newEtag)
    {
        if (string.IsNullOrEmpty(newEtag)) return;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(Key, newEtag);
        store.Flush();
    }
}
