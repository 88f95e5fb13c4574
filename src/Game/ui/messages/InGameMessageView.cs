using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Words in the world, as large as on a screen. They are typed in, and go letter by letter.</summary>
public sealed class InGameMessageView : Drawn
{
    const float LettersPerSecond = 40,
        LetterSeconds = 0.14f,
        LetterJump = 14;
    const float MostWidth = 520,
        Margin = 24,
        WideScale = 1.5f,
        WarningSeconds = 2;

    public required TextStyle style;
    public float riseDistance = 1.25f,
        riseDuration = 0.6f,
        holdDuration = 0.4f;

    /// <summary>With 2 s more, the longest that long words may take to go.</summary>
    public float fadeDuration = 0.25f;

    TextBlock? _block;
    LetterMotion? _motion;
    Ref<SceneObject> _followTarget;
    Vector2 _anchorPosition;
    float _height;
    Color _mainTextColor;
    double _typingStart;
    double? _riseStart,
        _leavingStart;
    float _leavingSeconds;
    string? _entryKey;

    /// <summary>What a player reads.</summary>
    public string Value { get; private set; } = "";

    /// <summary>Stays until it is hidden.</summary>
    public bool IsPersistent { get; private set; }

    /// <summary>The message says why something can't be done, and comes when nobody expects it.</summary>
    bool IsWarning => _mainTextColor == InGameMessageManager.Warning;

    TextBlock Block => _block ??= new(Game.Of<Letters>()) { Room = new(MostWidth, float.PositiveInfinity) };

    /// <summary>Whether these words are said of that object, and don't leave yet.</summary>
    public bool Says(string message, SceneObject? about) =>
        Value == message && _followTarget.Now == about && _leavingStart is null;

    public void ShowAnimated(string message, SceneObject? anchor, Vector2 position, float height, Color? color)
    {
        SetUp(anchor, position, height, color);
        Type(message);
        _riseStart = Clock.Time;
        Run(Co_Float());
    }

    public void ShowPersistent(string message, SceneObject anchor, float height, Color? color)
    {
        SetUp(anchor, anchor.Position, height, color);
        IsPersistent = true;
        Type(message);
    }

    /// <summary>A new colour is seen with the next new text.</summary>
    public void UpdatePersistent(string message, SceneObject anchor, float height, Color? color)
    {
        if (!IsPersistent)
            return;
        _followTarget = anchor;
        _anchorPosition = anchor.Position;
        _height = height;
        Place();
        if (message == Value)
            return;
        _mainTextColor = color ?? _mainTextColor;
        Type(message);
    }

    /// <summary>The text of that key follows the language.</summary>
    public void BindPersistentLocalizationEntryKey(string? entryKey) =>
        _entryKey = string.IsNullOrWhiteSpace(entryKey) ? null : entryKey.Trim();

    public void HidePersistent(Action onComplete)
    {
        if (IsPersistent && IsActive)
            Run(Co_Leave(onComplete));
        else
            onComplete();
        IsPersistent = false;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Game.Of<Texts>().Changed += Translate;
    }

    protected override void Disabled()
    {
        base.Disabled();
        Game.Of<Texts>().Changed -= Translate;
        _followTarget = default;
        _riseStart = null;
        _leavingStart = null;
        _entryKey = null;
        Value = "";
        IsPersistent = false;
    }

    protected override void LateUpdate()
    {
        if (IsPersistent && _followTarget.Now is null)
            InGameMessageManager.Instance.Drop(this);
        else
            Place();
    }

    public override void Draw(SpriteList into, in View view)
    {
        // Half of a name would look out from behind a popup.
        if (IsPersistent && UIManager.Instance.CurrentOpenPopup is not null)
            return;
        // In a wide window the room is small, and so would be words that are read at leisure.
        float scale = (IsPersistent || IsWarning) && WhenWide.IsWide(Game.Screens) ? WideScale : 1;
        Vector2 size = Block.Size * scale,
            at = view.ToList(Object.Position);
        // Words at the edge of the window are read too.
        float reach = view.Reach.X - Margin - size.X / 2;
        at.X = Math.Clamp(at.X, CanvasFit.Width / 2 - reach, CanvasFit.Width / 2 + reach);
        at.Y = Math.Min(at.Y, CanvasFit.Height / 2 + view.Reach.Y - Margin);
        Block.Draw(
            into,
            Matrix3x2.CreateScale(scale) * Matrix3x2.CreateTranslation(at.X - MostWidth / 2 * scale, at.Y - size.Y),
            tint,
            motion: _motion ??= PoseOf
        );
    }

    void SetUp(SceneObject? anchor, Vector2 position, float height, Color? color)
    {
        _followTarget = anchor;
        _anchorPosition = position;
        _height = height;
        _mainTextColor = color ?? Color.White;
        Place();
    }

    void Type(string message)
    {
        Value = message;
        Block.Text = message;
        _typingStart = Clock.Time;
        _leavingStart = null;
        Block.Look = style.look with { color = _mainTextColor };
    }

    void Translate()
    {
        if (IsPersistent && _entryKey is { } key)
            Type(InGameMessageManager.TextOf(key));
    }

    void Place()
    {
        float rise = _riseStart is { } start
            ? riseDistance * Ease.OutQuad.At(PopMotion.Part((float)(Clock.Time - start), riseDuration))
            : 0;
        Object.Position = (_followTarget.Now?.Position ?? _anchorPosition) + new Vector2(0, _height + rise);
    }

    IEnumerator Co_Float()
    {
        yield return Wait.Seconds(IsWarning ? WarningSeconds : riseDuration + holdDuration);
        yield return Co_Leave(() => InGameMessageManager.Release(this));
    }

    IEnumerator Co_Leave(Action onComplete)
    {
        _leavingStart = Clock.Time;
        _leavingSeconds = Math.Min(Block.LetterCount / LettersPerSecond + LetterSeconds, fadeDuration + 2);
        yield return Wait.Seconds(_leavingSeconds);
        onComplete();
    }

    LetterPose PoseOf(int letter)
    {
        float seen;
        if (_leavingStart is { } start)
        {
            float begin = (_leavingSeconds - LetterSeconds) * letter / Block.LetterCount;
            seen = 1 - PopMotion.Part((float)(Clock.Time - start) - begin, LetterSeconds);
        }
        else
            seen = PopMotion.Part((float)(Clock.Time - _typingStart) - letter / LettersPerSecond, LetterSeconds);
        return new()
        {
            Alpha = seen,
            Scale = 0.5f + 0.5f * seen,
            Shift = new(0, MathF.Sin(seen * MathF.PI) * LetterJump),
        };
    }
}
