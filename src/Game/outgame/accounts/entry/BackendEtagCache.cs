using Engine;

namespace OutGame.Backend;

/// <summary>Stores which version of the save the server has last seen. The game itself never reads it.</summary>
public static class BackendEtagCache
{
    internal const string Key = "save_etag";

    public static void UpdateLocal(string? newEtag)
    {
        if (!string.IsNullOrEmpty(newEtag))
            Game.Of<KeyValueStore>().SetText(Key, newEtag);
    }
}
