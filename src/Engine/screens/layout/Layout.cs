using System.Numerics;

namespace Engine;

/// <summary>Gives the children of its box their places. Switched off, they go back to their own.</summary>
public abstract class Layout : Component, IContent
{
    public Edges padding;
    public Vector2 spacing;

    /// <summary>Where the rows lie when there is room left.</summary>
    public Spot align = new(new(0.5f, 1), Vector2.Zero);

    private protected readonly List<Box> Members = [];

    public abstract Vector2 Preferred(float mostWidth);
    internal abstract void Place(in Area area);

    private protected void Collect()
    {
        Members.Clear();
        List<SceneObject> children = Object.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (children[i].IsOn && children[i].Box is { ignoresLayout: false } member)
                Members.Add(member);
    }

    private protected Vector2 WithPadding(Vector2 inner) =>
        inner + new Vector2(padding.LeftOr0 + padding.RightOr0, padding.TopOr0 + padding.BottomOr0);
}

/// <summary>One after the other, from the left or from the top.</summary>
public sealed class LineLayout : Layout
{
    public bool vertical;
    public bool reversed;

    /// <summary>Children share the whole length, or take the whole breadth.</summary>
    public bool stretchLength,
        stretchBreadth;

    public override Vector2 Preferred(float mostWidth)
    {
        Collect();
        float inner = mostWidth - padding.LeftOr0 - padding.RightOr0;
        Vector2 all = Vector2.Zero;
        foreach (Box member in Members)
        {
            Vector2 wish = member.Preferred(inner);
            all = vertical
                ? new(Math.Max(all.X, wish.X), all.Y + wish.Y)
                : new(all.X + wish.X, Math.Max(all.Y, wish.Y));
        }
        if (Members.Count > 1)
            all += (vertical ? new Vector2(0, spacing.Y) : new Vector2(spacing.X, 0)) * (Members.Count - 1);
        return WithPadding(all);
    }

    internal override void Place(in Area area)
    {
        Collect();
        if (Members.Count == 0)
            return;
        Area room = area.Shrink(padding);
        float gap = vertical ? spacing.Y : spacing.X,
            length = vertical ? room.Size.Y : room.Size.X,
            breadth = vertical ? room.Size.X : room.Size.Y;
        float share = (length - gap * (Members.Count - 1)) / Members.Count,
            used = gap * (Members.Count - 1);
        foreach (Box member in Members)
            used += stretchLength ? share : Length(member.Preferred(room.Size.X));
        float from = (length - used) * (vertical ? 1 - align.Anchor.Y : align.Anchor.X);
        for (int i = 0; i < Members.Count; i++)
        {
            Box member = Members[reversed ? Members.Count - 1 - i : i];
            Vector2 wish = member.Preferred(room.Size.X);
            float own = stretchLength ? share : Length(wish),
                wide = stretchBreadth ? breadth
                : vertical ? wish.X
                : wish.Y;
            float beside = (breadth - wide) * (vertical ? align.Anchor.X : align.Anchor.Y);
            member.Give(
                vertical
                    ? new(new(room.Least.X + beside, room.Most.Y - from - own), new(wide, own))
                    : new(new(room.Least.X + from, room.Least.Y + beside), new(own, wide))
            );
            from += own + gap;
        }
    }

    float Length(Vector2 wish) => vertical ? wish.Y : wish.X;
}

/// <summary>Cells of one size in rows from the top left.</summary>
public sealed class GridLayout : Layout
{
    public Vector2 cell = new(100, 100);

    /// <summary>How many stand in a row; 0 = as many as fit.</summary>
    public int columns;

    /// <summary>Those in a last row that isn't full share all of it.</summary>
    public bool fillsLastRow;

    public override Vector2 Preferred(float mostWidth)
    {
        Collect();
        int across = Columns(mostWidth - padding.LeftOr0 - padding.RightOr0),
            rows = (Members.Count + across - 1) / across;
        if (!fillsLastRow)
            across = Math.Min(across, Members.Count);
        return WithPadding(Members.Count == 0 ? Vector2.Zero : new Vector2(across, rows) * (cell + spacing) - spacing);
    }

    internal override void Place(in Area area)
    {
        Collect();
        Area room = area.Shrink(padding);
        int across = Columns(room.Size.X),
            rows = (Members.Count + across - 1) / across;
        Vector2 used =
            new Vector2(fillsLastRow ? across : Math.Min(across, Members.Count), rows) * (cell + spacing) - spacing;
        Vector2 corner = new(
            room.Least.X + (room.Size.X - used.X) * align.Anchor.X,
            room.Most.Y - (room.Size.Y - used.Y) * (1 - align.Anchor.Y)
        );
        int inLast = Members.Count - (rows - 1) * across;
        float wide = (used.X + spacing.X) / Math.Max(1, inLast) - spacing.X;
        for (int i = 0; i < Members.Count; i++)
        {
            Vector2 own = fillsLastRow && i / across == rows - 1 ? new(wide, cell.Y) : cell;
            Members[i]
                .Give(
                    new(
                        new(
                            corner.X + i % across * (own.X + spacing.X),
                            corner.Y - i / across * (cell.Y + spacing.Y) - cell.Y
                        ),
                        own
                    )
                );
        }
    }

    int Columns(float width) =>
        columns > 0 ? columns : Math.Max(1, (int)((width + spacing.X + 0.01f) / (cell.X + spacing.X)));
}
