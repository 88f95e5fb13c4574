using System.Numerics;
using Engine;

/// <summary>One head or frame to choose.</summary>
public sealed class ProfileLookSlot : Component
{
    public required Button button;
    public required UserProfileImageView face;

    /// <summary>
    /// Around the chosen one, on the one that the server knows him by, and on one that isn't his yet.
    /// </summary>
    public required Box Cursor,
        UsingCover,
        LockCover;

    /// <summary>Of what is locked.</summary>
    public Color dark = Color.White;

    /// <summary>Where the lock of a head hangs: who it is should be seen.</summary>
    public Vector2 besideHead;

    Action? _choose;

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

    protected override void Created() => button.Clicked += () => _choose?.Invoke();
}
