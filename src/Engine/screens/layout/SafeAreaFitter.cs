using System.Numerics;

namespace Engine;

/// <summary>Keeps its box clear of notches and round corners, on all sides or only above or below.</summary>
public sealed class SafeAreaFitter : Fitter
{
    /// <summary>When both are set, it is the top.</summary>
    public bool topOnly,
        bottomOnly;

    /// <summary>Room left free inside the safe area.</summary>
    public float extraTopPadding,
        extraBottomPadding;

    internal override Edges Fill(in Area room, in Matrix3x2 back)
    {
        Area safe = Game.Screens.Window.Shrink(Game.Screens.SafeArea).Moved(back);
        float top = Math.Clamp(room.Most.Y - safe.Most.Y + extraTopPadding, 0, room.Size.Y),
            bottom = Math.Clamp(safe.Least.Y - room.Least.Y + extraBottomPadding, 0, room.Size.Y);
        return topOnly ? new(0, top, 0, 0)
            : bottomOnly ? new(0, 0, 0, bottom)
            : new(Math.Max(0, safe.Least.X - room.Least.X), top, Math.Max(0, room.Most.X - safe.Most.X), bottom);
    }
}
