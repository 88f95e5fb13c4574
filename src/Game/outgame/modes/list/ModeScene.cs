using Engine;

/// <summary>
/// The picture of a special mode, seen through its window. The list and the entry popup show the same picture.
/// </summary>
public sealed class ModeScene : Component
{
    public enum Light
    {
        Day,

        /// <summary>Nothing is left to pay with.</summary>
        Dusk,

        /// <summary>The mode isn't open yet.</summary>
        Night,
    }

    const float DuskAlpha = 0.56f,
        NightAlpha = 0.75f;

    public required Image frame,
        cover;
    public Color duskTint = Color.Parse("#8d88b4"),
        nightTint = Color.Parse("#2c2650"),
        nightFrameTint = Color.Parse("#777ba4");

    readonly List<Shown> _figures = [];

    /// <summary>Makes the picture, behind all other parts of the window.</summary>
    public static ModeScene In(SceneObject window, Template view)
    {
        SceneObject made = view.Copy(window);
        made.Place = 0;
        return made.Need<ModeScene>();
    }

    public void Show(Light light)
    {
        if (_figures.Count == 0)
            // Everything in front of the frame is a figure.
            for (int i = frame.Object.Place + 1; i < Object.Children.Count; i++)
                Object.Children[i].GetAllInChildren(_figures, alsoInactive: true);
        cover.Object.IsOn = light != Light.Day;
        cover.tint = cover.tint.WithAlpha(light == Light.Dusk ? DuskAlpha : NightAlpha);
        frame.tint = light == Light.Night ? nightFrameTint : Color.White;
        Color tint = light switch
        {
            Light.Day => Color.White,
            Light.Dusk => duskTint,
            _ => nightTint,
        };
        foreach (Shown figure in _figures)
            if (figure is not Text)
                figure.tint = tint;
    }
}
