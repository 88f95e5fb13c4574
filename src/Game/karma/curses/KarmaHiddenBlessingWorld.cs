using Engine;

/// <summary>
/// Replaces the picture of a blessing that lies in a room while a karma curse hides new blessings.
/// </summary>
public sealed class KarmaHiddenBlessingWorld : Component
{
    /// <summary>Null while the object serves as another item: it comes from the pool.</summary>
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
