/*
 * Finds a picture by category and key in groups that the content fills, or else gives the default.
 */
using Engine;

/// <summary>Pictures of screens that are asked for by a name from the server.</summary>
[Folder("screens/pass")]
public sealed class UiSpriteCatalog : ContentRecord
{
    public Picture? defaultSprite;
    public SpriteCategoryGroup[] categorizedEntries = [];

    /// <summary>Ignores case, and blanks around the key.</summary>
    public Picture? GetSprite(ImageType type, string? key)
    {
        string wanted = Plain(key);
        // Groups may share a category: if one lacks the key, the search goes on, and the first
        // match wins.
        foreach (SpriteCategoryGroup group in categorizedEntries)
            if (
                group.category == type
                && Array.Find(group.items, entry => entry.sprite is not null && Plain(entry.key) == wanted) is { } found
            )
                return found.sprite;
        return defaultSprite;
    }

    public Picture? GetPassThumbnail(string? thumbnailKey) => GetSprite(ImageType.PassThumbnail, thumbnailKey);

    /// <summary>
    /// Both sides of the comparison pass through here. The invariant culture keeps matches the same
    /// in every system language.
    /// </summary>
    static string Plain(string? key) => key?.Trim().ToLowerInvariant() ?? "";

    public enum ImageType
    {
        PassThumbnail = 0,
    }

    public sealed class SpriteEntry
    {
        public string key = "";
        /// <summary>
        /// While this is null, the search skips the entry, and a later one with the same key can
        /// match.
        /// </summary>
        public Picture? sprite;
    }

    public sealed class SpriteCategoryGroup
    {
        public ImageType category;
        public SpriteEntry[] items = [];
    }
}
