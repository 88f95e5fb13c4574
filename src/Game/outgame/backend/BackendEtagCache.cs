using Engine;

namespace OutGame.Backend;

/// <summary>Which version of the save the server has seen last. The game itself doesn't need to know.</summary>
public static class BackendEtagCache
{
    internal const string Key = "save_etag";

    public static void UpdateLocal(string? newEtag) =>
        Game.Of<KeyValueStore>()
            .SetText(Key, newEtag is { Length: > 0 } ? newEtag : Game.Of<KeyValueStore>().GetText(Key));
}
