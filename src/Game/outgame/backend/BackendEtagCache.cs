using Engine;

namespace OutGame.Backend;

/// <summary>Which version of the save the server has seen last. The game itself doesn't need to know.</summary>
public static class BackendEtagCache
{
    internal const string Key = "save_etag";

    public static void UpdateLocal(string? newEtag)
    {
        if (!string.IsNullOrEmpty(newEtag))
            Game.Of<KeyValueStore>().SetText(Key, newEtag);
    }
}
