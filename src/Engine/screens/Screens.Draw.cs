/*
 * Turns the canvases into sprites, walking each one's branch with parents before children, so that
 * what is added later lies in front. Place and alpha are handed down the recursion, while clips
 * and burns span all sprites of a branch. The order of the canvases is the one Layout last sorted.
 */
using System.Numerics;

namespace Engine;

public sealed partial class Screens
{
    /// <summary>Adds all canvases, back to front. Their boxes must have been placed.</summary>
    public void Draw(SpriteList into)
    {
        foreach (Canvas canvas in _canvases)
        {
            if (IsHidden(canvas.Object))
                continue;
            Matrix3x2 above = canvas.Object.Parent!.ToWorld; // As in Layout.
            Draw(canvas.Object, canvas, above * View.Screen.Matrix, AlphaAbove(canvas.Object), into);
        }
    }

    /// <summary>Draws an object with all below it, but for what lies on a canvas of its own.</summary>
    static void Draw(SceneObject at, Canvas canvas, in Matrix3x2 above, float alpha, SpriteList into)
    {
        if (!at.IsActive)
            return;
        Box? box = null;
        bool isMask = false;
        float burnt = 0;
        // By number: an enumerator of this list would be a new object for each box and picture.
        IReadOnlyList<Component> components = at.Components;
        // This scan ends before anything is drawn, so a group or mask counts wherever it stands
        // among the components.
        for (int i = 0; i < components.Count; i++)
            switch (components[i])
            {
                // An inner canvas gets its own turn in the outer loop; going on here would draw it
                // twice.
                case Canvas { IsActive: true } other when other != canvas:
                    return;
                case Box found:
                    box = found;
                    break;
                case Mask { IsActive: true }:
                    isMask = true;
                    break;
                case Group { IsActive: true } group:
                    alpha = group.ignoresParents ? group.alpha : alpha * group.alpha;
                    burnt = group.burnt;
                    break;
            }
        // Leaves out the children too, and must come before a clip is begun.
        if (alpha <= 0 || box is { IsOutOfSight: true })
            return;
        // The left matrix applies first: the object's own transform, then all above it.
        Matrix3x2 place = at.ToParent * above;
        // Taken before the branch adds its sprites, so that Burn also reaches those of the
        // children.
        int first = into.Sprites.Length;
        if (box is not null)
        {
            DrawShown(components, box.Area, place, alpha, into);
            if (isMask)
                into.BeginClip(box.Area, place);
        }
        IReadOnlyList<SceneObject> children = at.Children;
        for (int i = 0; i < children.Count; i++)
            Draw(children[i], canvas, place, alpha, into);
        if (isMask)
            into.EndClip();
        if (burnt > 0)
            into.Burn(first, burnt);
    }

    static void DrawShown(
        IReadOnlyList<Component> components,
        in Area area,
        in Matrix3x2 place,
        float alpha,
        SpriteList into
    )
    {
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not Shown { IsActive: true } shown)
                continue;
            // Caught for each element, so one that fails doesn't cost the rest of the picture.
            try
            {
                shown.Draw(into, area, place, alpha);
            }
            catch (Exception problem)
            {
                shown.GiveUpDrawing(problem);
            }
        }
    }

    /// <summary>
    /// Starts at the parent, since Draw applies the canvas's own group. Groups of 0.5 and, further
    /// up, 0.8 give 0.4, or 0.5 if the nearer one ignores its parents.
    /// </summary>
    static float AlphaAbove(SceneObject canvas)
    {
        float alpha = 1;
        for (SceneObject? at = canvas.Parent; at is not null; at = at.Parent)
            if (at.Get<Group>() is { IsActive: true } group)
            {
                alpha *= group.alpha;
                if (group.ignoresParents)
                    break;
            }
        return alpha;
    }
}
