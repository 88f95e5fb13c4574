using Engine;

/// <summary>A player's head in its frame, as it is shown on all screens.</summary>
public sealed class UserProfileImageView : Component
{
    const string Front = "-front";

    public required Image avatarImage,
        frameImage;

    /// <summary>The part of the frame in front of the player's shoulders.</summary>
    public required Image ledgeImage;

    /// <summary>True for a portrait that fills half a screen, for which there are finer drawings.</summary>
    public bool isLarge;

    public void Setup(string? avatarId, string? frameId)
    {
        // In place of an unknown head the first one is shown.
        avatarImage.picture = Sized(
            ResolveAvatarSprite(avatarId) ?? ResolveAvatarSprite(ProfileAvatars.IdOf(PlayerType.Warrior, 0))
        );
        ShowFrame(frameId);
    }

    /// <summary>Shows the first head in the first frame.</summary>
    public void Clear() => Setup(null, null);

    /// <summary>Shows another frame and leaves the head as it is.</summary>
    public void ShowFrame(string? frameId)
    {
        Picture frame = ResolveFrameSprite(frameId) ?? ProfileFrameRegistry.GetFallbackSprite();
        frameImage.picture = Sized(frame);
        ledgeImage.picture = Sized(Find(frame.Name + Front));
    }

    /// <summary>Null for an unknown head.</summary>
    public static Picture? ResolveAvatarSprite(string? avatarId) =>
        ProfileAvatars.TryRead(avatarId, out PlayerType hero, out int look)
            ? DataManager.Instance.PlayerDB.GetPlayerByType(hero)!.GetSkinIcon(look) // Each hero has a record.
            : null;

    public static Picture? ResolveFrameSprite(string? frameId) =>
        ProfileFrameRegistry.TryGetSprite(frameId, out Picture? sprite) ? sprite : null;

    Picture? Sized(Picture? small)
    {
        if (!isLarge || small is null)
            return small;
        int name = small.Name.LastIndexOf('/') + 1;
        return Find($"{small.Name[..name]}large/{small.Name[name..]}") ?? small;
    }

    static Picture? Find(string name) => Game.Of<PictureBook>().Find(name, out Picture? picture) ? picture : null;
}
