using Engine;

/// <summary>
/// A curse of karma hides what blessings in the world are. They show it again as soon as the curse has ended.
/// </summary>
public sealed class KarmaHiddenBlessingWorld : Component
{
    Sprite? _sprite;
    Picture? _original;
    bool? _isHidden;

    public static bool ShouldHide =>
        KarmaNegativeRuntimeState.IsActive(GameManager.Instance.ActivePlayer, KarmaNegativeFlag.HideUnplacedBlessings);

    /// <summary>Call it after the sprite has got the picture of its item.</summary>
    public static void Configure(Sprite sprite, bool isBlessing)
    {
        KarmaHiddenBlessingWorld? hidden = sprite.Object.Get<KarmaHiddenBlessingWorld>();
        if (hidden is null && !isBlessing)
            return;
        hidden ??= sprite.Object.Add<KarmaHiddenBlessingWorld>();
        hidden._sprite = isBlessing ? sprite : null;
        hidden._original = sprite.picture;
        hidden._isHidden = null;
        hidden.Show();
    }

    protected override void LateUpdate() => Show();

    void Show()
    {
        bool isHidden = ShouldHide;
        if (_sprite is not { } sprite || isHidden == _isHidden)
            return;
        _isHidden = isHidden;
        sprite.picture = isHidden ? KarmaHiddenBlessingVisual.ReplacementSprite : _original;
    }
}
