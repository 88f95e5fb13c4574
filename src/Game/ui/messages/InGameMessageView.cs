using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A message in the world, as large as on a screen, which comes and goes letter by letter. It either rises and goes by
/// itself (<see cref="ShowAnimated"/>), or stays over its anchor until it is hidden (<see cref="ShowPersistent"/>).
/// </summary>
public sealed class InGameMessageView : Drawn
{
    const float LettersPerSecond = 40,
        WarningLettersPerSecond = 200,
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

    /// <summary>However long the message is, its letters are gone within 2 s more than this.</summary>
    public float fadeDuration = 0.25f;

    TextBlock? _block;
    LetterMotion? _motion;
    Ref<SceneObject> _followTarget;
    Vector2 _anchorPosition;
    float _height;
    Color _mainTextColor;
    double _typingStart;
    double? _riseStart;
    (double Start, float Seconds)? _leaving;
    string? _entryKey;

    /// <summary>What a player reads.</summary>
    public string Value { get; private set; } = "";

    /// <summary>Stays until it is hidden.</summary>
    public bool IsPersistent { get; private set; }

    /// <summary>The message says why something can't be done, and comes when nobody expects it.</summary>
    bool IsWarning => _mainTextColor == InGameMessageManager.Warning;

    /// <summary>Messages that stay for a while are enlarged in a wide window, which shows the room smaller.</summary>
    float Scale => (IsPersistent || IsWarning) && WhenWide.IsWide(Game.Screens) ? WideScale : 1;

    TextBlock Block => _block ??= new(Game.Of<Letters>()) { Room = new(MostWidth, float.PositiveInfinity) };

    /// <summary>Whether that message is shown over that object, and isn't leaving yet.</summary>
    public bool Says(string message, SceneObject? about) => Value == message && IsAbout(about) && _leaving is null;

    public bool IsAbout(SceneObject? anchor) => _followTarget.Now == anchor;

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

    /// <summary>Moves a message that has just come to the height from which it will hide the least.</summary>
    public void BeginWhereFree(ReadOnlySpan<float> heights)
    {
        int least = int.MaxValue;
        foreach (float height in heights)
            if (FreePlace.Weigh(AreaFrom(height)) is var hidden && hidden < least)
                (least, _height) = (hidden, height);
        Place();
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
        if (IsPersistent)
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
        _leaving = null;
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
        // A popup would hide only half of it, and advice comes too late for a hero who has fallen.
        if (
            (IsPersistent || IsWarning) && UIManager.Instance.CurrentOpenPopup is not null
            || IsWarning && _followTarget.Now?.Get<Player>() is { CurrentHp: < 1 }
        )
            return;
        float scale = Scale;
        Vector2 size = Block.Size * scale,
            at = view.ToList(Object.Position);
        // Kept inside the window, or those at its edge couldn't be read.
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

    /// <summary>Where on the canvas the message will lie once it has risen from that height.</summary>
    Area AreaFrom(float height)
    {
        if (Game.Drawing.Camera is not { } camera)
            return default;
        Area window = Game.Screens.Window;
        Vector2 size = Block.Size * Scale,
            corner =
                camera.ToCanvas(_anchorPosition + new Vector2(0, height + riseDistance)) - new Vector2(size.X / 2, 0);
        // Kept inside the window, as it is drawn.
        corner.X = Math.Max(Math.Min(corner.X, window.Most.X - Margin - size.X), window.Least.X + Margin);
        corner.Y = Math.Max(corner.Y, window.Least.Y + Margin);
        return new(corner, size);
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
        _leaving = null;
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
        double end = Clock.Time + (IsWarning ? WarningSeconds : riseDuration + holdDuration);
        // Why something can't be done to a thing is wrong once that is gone, such as a wall that has fallen.
        bool needsAnchor = IsWarning && _followTarget.Now is not null;
        yield return Wait.Until(() => Clock.IsOver(end) || needsAnchor && _followTarget.Now is null);
        yield return Co_Leave(() => InGameMessageManager.Release(this));
    }

    IEnumerator Co_Leave(Action onComplete)
    {
        float seconds = Math.Min(Block.LetterCount / LettersPerSecond + LetterSeconds, fadeDuration + 2);
        _leaving = (Clock.Time, seconds);
        yield return Wait.Seconds(seconds);
        onComplete();
    }

    LetterPose PoseOf(int letter)
    {
        float seen;
        if (_leaving is { } leaving)
        {
            float begin = (leaving.Seconds - LetterSeconds) * letter / Block.LetterCount;
            seen = 1 - PopMotion.Part((float)(Clock.Time - leaving.Start) - begin, LetterSeconds);
        }
        else
        {
            // In a fight there is no time to wait for the last letter.
            float perSecond = IsWarning ? WarningLettersPerSecond : LettersPerSecond;
            seen = PopMotion.Part((float)(Clock.Time - _typingStart) - letter / perSecond, LetterSeconds);
        }
        return new()
        {
            Alpha = seen,
            Scale = 0.5f + 0.5f * seen,
            Shift = new(0, MathF.Sin(seen * MathF.PI) * LetterJump),
        };
    }
}
