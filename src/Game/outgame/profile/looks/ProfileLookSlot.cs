using System.Numerics;
using Engine;

/// <summary>One head or frame to choose.</summary>
public sealed class ProfileLookSlot : Component
{
    public required Button button;
    public required UserProfileImageView face;

    /// <summary>
    /// Seen around the choice, on the head or frame that the player wears, and on one that isn't his yet.
    /// </summary>
    public required Box Cursor,
        UsingCover,
        LockCover;

    /// <summary>The tint of what is locked.</summary>
    public Color dark = Color.White;

    /// <summary>Moves the lock of a head aside, so that the face can be seen.</summary>
    public Vector2 besideHead;

    Action _choose = null!; // Apply comes before anybody sees a cell.

    public void Apply(ProfileOption option, bool isSelected, bool isInUse, Action<ProfileOption> choose)
    {
        _choose = () => choose(option);
        bool isHead = option.Kind == ProfileOption.Category.Character;
        face.avatarImage.Object.IsOn = isHead;
        face.frameImage.Object.IsOn = face.ledgeImage.Object.IsOn = !isHead;
        if (isHead)
            face.avatarImage.picture = UserProfileImageView.ResolveAvatarSprite(option.Id);
        else
            face.ShowFrame(option.Id);
        Cursor.Object.IsOn = isSelected;
        UsingCover.Object.IsOn = isInUse;
        LockCover.Object.IsOn = !option.IsUnlocked;
        LockCover.Shift = isHead ? besideHead : default;
        face.avatarImage.tint = face.frameImage.tint = face.ledgeImage.tint = option.IsUnlocked ? Color.White : dark;
    }

    protected override void Created() => button.Clicked += () => _choose();
}
