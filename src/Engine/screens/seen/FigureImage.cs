using System.Numerics;

namespace Engine;

/// <summary>A figure on a screen, alive: it plays one of its clips and is as large as its box allows.</summary>
public sealed class FigureImage : Shown, IAnimated
{
    public Picture? picture;
    public string clip = "idle";

    /// <summary>Figures look left; a mirrored one looks right.</summary>
    public bool mirror;
    public float grey;

    FigurePose _pose;

    /// <summary>The picture for which the pose was made.</summary>
    Picture? _posed;

    /// <summary>False when the figure has no clip of this name; it then goes on as before.</summary>
    public bool Play(string name)
    {
        if (picture?.Figure?.Build is not { } build || !build.Clips.TryGetValue(name, out Clip? next))
            return false;
        (_pose, _posed) = (new FigurePose { Clip = next }, picture);
        return true;
    }

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (picture is null || alpha * tint.A <= 0)
            return;
        Look look = Look.Inside(area, picture.Box, mirror, place);
        (look.Tint, look.Grey) = (tint.WithAlpha(tint.A * alpha), grey);
        if (picture.Figure is { } figure)
            figure.Draw(into, _pose, look);
        else
            picture.Draw(into, look);
    }

    protected override void Enabled()
    {
        Game.Animators.Add(this);
        Play(clip);
    }

    protected override void Disabled() => Game.Animators.Remove(this);

    void IAnimated.Step()
    {
        // A picture that was set since has clips of its own.
        if (picture != _posed)
        {
            (_pose, _posed) = (default, picture);
            Play(clip);
        }
        if (_pose.Clip is { } now)
            _pose.Time = now.Inside(_pose.Time + Object.Delta);
    }
}
