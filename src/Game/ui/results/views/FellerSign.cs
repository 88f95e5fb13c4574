using Engine;

/// <summary>Shows beside the fallen hero who has struck him down.</summary>
public sealed class FellerSign : Component
{
    public required FigureImage figure;
    public required Text who;

    /// <summary>Seen instead when it was nobody.</summary>
    public required Box otherwise;

    public void Show(Feller? feller)
    {
        if (feller is not { Picture: { } picture, Name: { } name })
        {
            (Object.IsOn, otherwise.Object.IsOn) = (false, true);
            return;
        }
        (Object.IsOn, otherwise.Object.IsOn) = (true, false);
        figure.picture = picture;
        figure.Play(figure.clip);
        who.WriteBy(() => Game.Of<Texts>().Of(name));
    }
}
