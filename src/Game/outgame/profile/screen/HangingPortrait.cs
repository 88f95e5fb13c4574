using Engine;

/// <summary>The player's portrait, which hangs on cords. When its head or frame changes, it drops down again.</summary>
public sealed class HangingPortrait : Component
{
    const float DropSeconds = 0.25f,
        Height = 420;

    public required UserProfileImageView profileImageView;

    /// <summary>Portrait and cords.</summary>
    public required Box hanging;

    (string Avatar, string Frame)? _shown;

    public void Show(string avatarId, string frameId)
    {
        if (_shown == (avatarId, frameId))
            return;
        bool isOther = _shown is not null && IsActive;
        _shown = (avatarId, frameId);
        profileImageView.Setup(avatarId, frameId);
        if (!isOther)
            return;
        Game.Tweens.Kill(hanging);
        hanging.Shift = new(0, Height);
        Game.Tweens.ValueTo(hanging, () => hanging.Shift.Y, y => hanging.Shift = new(0, y), 0, DropSeconds)
            .With(Ease.OutBack)
            .InRealTime();
    }

    protected override void Disabled()
    {
        Game.Tweens.Kill(hanging);
        hanging.Shift = default;
    }
}
