using System.Numerics;
using Engine;

/// <summary>
/// Short messages in the world, over the things that they are about. Some rise and go by themselves, others stay until
/// they are hidden.
/// </summary>
public sealed class InGameMessageManager : Singleton<InGameMessageManager>
{
    /// <summary>The colour of messages that say why something can't be done yet.</summary>
    public static readonly Color Warning = new(1, 235 / 255f, 4 / 255f);

    /// <summary>The colour of good news.</summary>
    public static readonly Color Good = Color.Parse("#c8f08a");

    const string Nameless = "no_id";

    public required Template messagePrefab;
    public int preloadCount = 2;
    public SceneObject? fallbackMessageRoot;

    /// <summary>How many cells above its anchor a message begins.</summary>
    public float defaultYOffset = 1.1f;

    readonly Dictionary<SceneObject, Ref<InGameMessageView>> _persistentViews = [];

    /// <summary>The newest warning.</summary>
    Ref<InGameMessageView> _warning;

    /// <summary>Whether the player is being told why something can't be done.</summary>
    internal bool IsWarning => _warning.Now is { IsActive: true };

    public void ShowLocalizedMessage(
        string entryKey,
        SceneObject? anchor,
        Color? overrideColor = null,
        float? overrideOffset = null
    )
    {
        if (entryKey.Length > 0)
            ShowMessage(TextOf(entryKey), anchor, overrideColor, overrideOffset);
    }

    public void ShowLocalizedMessage(
        string entryKey,
        Vector3 worldPosition,
        Color? overrideColor = null,
        float? overrideOffset = null
    )
    {
        if (entryKey.Length > 0)
            ShowMessage(TextOf(entryKey), worldPosition, overrideColor, overrideOffset);
    }

    public void ShowMessage(
        string rawMessage,
        SceneObject? anchor,
        Color? overrideColor = null,
        float? overrideOffset = null
    )
    {
        if (anchor is { IsAlive: true })
            Float(rawMessage, anchor, anchor.Position, overrideColor, overrideOffset);
    }

    public void ShowMessage(
        string rawMessage,
        Vector3 worldPosition,
        Color? overrideColor = null,
        float? overrideOffset = null
    ) => Float(rawMessage, null, new(worldPosition.X, worldPosition.Y), overrideColor, overrideOffset);

    /// <summary>Tells the player in the middle of a fight what he can do, at the hero, where he is looking.</summary>
    /// <param name="heights">
    /// Where the words may begin, in cells above the hero, the best one first. They hide as little as they can.
    /// </param>
    public void Advise(string entryKey, Player hero, params ReadOnlySpan<float> heights)
    {
        ShowLocalizedMessage(entryKey, hero.Object, Warning, heights[0]);
        _warning.Now?.BeginWhereFree(heights);
    }

    /// <summary>The message changes when the player chooses another language.</summary>
    public void ShowPersistentLocalizedMessage(
        string entryKey,
        SceneObject? anchor,
        Color? overrideColor = null,
        float? overrideOffset = null
    ) => Label(entryKey.Length == 0 ? Nameless : TextOf(entryKey), entryKey, anchor, overrideColor, overrideOffset);

    public void ShowPersistentMessage(
        string message,
        SceneObject anchor,
        Color? overrideColor = null,
        float? overrideOffset = null
    ) => Label(message.Length == 0 ? Nameless : message, null, anchor, overrideColor, overrideOffset);

    public void HidePersistentMessage(SceneObject anchor)
    {
        if (_persistentViews.Remove(anchor, out Ref<InGameMessageView> known) && known.Now is { } view)
            view.HidePersistent(() => Release(view));
    }

    /// <summary>The canvas on which things in the world lie follows this camera.</summary>
    public void RegisterCamera(Camera? camera, bool overrideCached) =>
        WorldSpaceCanvasRoot.Instance.RegisterCamera(camera, overrideCached);

    /// <summary>The key itself where there is no text.</summary>
    internal static string TextOf(string entryKey) =>
        Game.Of<Texts>().Find(entryKey) is { Length: > 0 } text ? text : entryKey;

    internal static void Release(InGameMessageView view) => Pool.Return(view.Object);

    /// <summary>Hides a message whose anchor is gone, since nobody else would.</summary>
    internal void Drop(InGameMessageView view)
    {
        foreach ((SceneObject anchor, Ref<InGameMessageView> shown) in _persistentViews)
            if (shown.Now == view)
            {
                _persistentViews.Remove(anchor);
                break;
            }
        Release(view);
    }

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            Game.Pool.Warm(messagePrefab, preloadCount, fallbackMessageRoot ?? Object);
    }

    protected override void SceneLeft() => _persistentViews.Clear();

    void Float(string message, SceneObject? anchor, Vector2 position, Color? color, float? height)
    {
        // A player who keeps pressing would otherwise get the same message several times, one over the other.
        bool isSaidAlready = color == Warning && _warning.Now?.Says(message, anchor) == true;
        if (message.Length == 0 || isSaidAlready)
            return;
        // Two warnings over one thing would cover each other.
        if (color == Warning && anchor is not null && _warning.Now is { } last && last.IsAbout(anchor))
            Release(last);
        InGameMessageView view = Take(position);
        view.ShowAnimated(message, anchor, position, height ?? defaultYOffset, color);
        if (color == Warning)
            _warning = view;
    }

    void Label(string message, string? entryKey, SceneObject? anchor, Color? color, float? height)
    {
        if (anchor is not { IsAlive: true })
            return;
        InGameMessageView? view = _persistentViews.GetValueOrDefault(anchor).Now;
        if (view is not null)
            view.UpdatePersistent(message, anchor, height ?? defaultYOffset, color);
        else
        {
            view = Take(anchor.Position);
            _persistentViews[anchor] = view;
            view.ShowPersistent(message, anchor, height ?? defaultYOffset, color);
        }
        view.BindPersistentLocalizationEntryKey(entryKey);
    }

    InGameMessageView Take(Vector2 position) => Pool.Get(messagePrefab, position).Need<InGameMessageView>();
}
