using System.Numerics;

namespace Engine;

/// <summary>A picture in parts that turn around their pivots, and how it is drawn in any pose.</summary>
public sealed class FigureDrawing
{
    readonly FigurePart[] _parts;
    readonly FigurePiece[] _pieces;

    // What each part is, in the order of the parts.
    readonly Role[] _roles;

    public FigureDrawing(string buildName, FigureBuild? build, FigurePart[] parts, FigurePiece[] pieces)
    {
        BuildName = buildName;
        Build = build;
        _parts = parts;
        _pieces = pieces;
        _roles =
        [
            .. parts.Select(part => new Role(
                build?.PartNumber(part.Name),
                IsGround: part.Name is "shadow" or "soil",
                // What sits on a hat fades with it already.
                IsHat: part.Name is "hat" or "plume" or "parasol"
                    && (part.Parent < 0 || parts[part.Parent].Name != "hat"),
                FaceOf(part.Name)
            )),
        ];
    }

    public string BuildName { get; }

    /// <summary>The clips it can play; null for a thing that only code moves.</summary>
    public FigureBuild? Build { get; }

    /// <summary>Parents come before their children.</summary>
    public IReadOnlyList<FigurePart> Parts => _parts;

    /// <summary>From back to front.</summary>
    public IReadOnlyList<FigurePiece> Pieces => _pieces;

    /// <summary>Whether the part lies on the ground, as a shadow does.</summary>
    public bool IsGround(int part) => _roles[part].IsGround;

    public void Draw(SpriteList list, in FigurePose pose, in Look look)
    {
        Span<SpriteRecord> sprites = stackalloc SpriteRecord[_pieces.Length];
        int count = Collect(sprites, pose, look, out int firstStanding, out int afterStanding);
        if (look.OutlineWidth <= 0)
            (firstStanding, afterStanding) = (0, 0);
        // The outline is that of the figure, not of the ground below it.
        foreach (ref readonly SpriteRecord sprite in sprites[..firstStanding])
            list.Add(sprite);
        list.AddOutlined(sprites[firstStanding..afterStanding], look.OutlineWidth, look.OutlineColor.Packed);
        foreach (ref readonly SpriteRecord sprite in sprites[afterStanding..count])
            list.Add(sprite);
    }

    /// <summary>All that can be seen of it, from back to front.</summary>
    /// <param name="firstStanding">From there to the other one it is the figure, without its shadow.</param>
    /// <returns>How many there are.</returns>
    int Collect(
        Span<SpriteRecord> sprites,
        in FigurePose pose,
        in Look look,
        out int firstStanding,
        out int afterStanding
    )
    {
        // The whole figure is the first, and carries all that hang on no other part.
        Span<Matrix3x2> places = stackalloc Matrix3x2[_parts.Length + 1];
        Span<float> alphas = stackalloc float[_parts.Length + 1];
        PartPose root = PlaceParts(pose, look, places, alphas);
        SpriteRecord onGround = look.Record,
            above = onGround;
        onGround.Flash = 0;
        // The stronger of both, or a blow would be lost on somebody who flashes while charging.
        if (root.Flash > look.Flash)
            (above.Flash, above.FlashColor) = ((byte)(Math.Min(root.Flash, 1) * 255), 0xFFFFFFFF);

        Face shown = Has(pose.ShownFace) ? pose.ShownFace : Face.Calm;
        int count = firstStanding = afterStanding = 0;
        foreach (ref readonly FigurePiece piece in _pieces.AsSpan())
        {
            int part = piece.Part;
            if (part >= 0 && _roles[part].Face is { } face && face != shown)
                continue;
            float alpha = look.Tint.A * alphas[part + 1];
            if (alpha <= 0)
                continue;
            bool stands = part < 0 || !_roles[part].IsGround;
            SpriteRecord sprite = stands ? above : onGround;
            sprite.Place(piece.Piece, places[part + 1]);
            sprite.Tint = look.Tint.WithAlpha(alpha).Packed;
            if (stands)
            {
                if (afterStanding == 0)
                    firstStanding = count;
                afterStanding = count + 1;
            }
            sprites[count++] = sprite;
        }
        return count;
    }

    /// <summary>Gives back how the whole figure stands.</summary>
    PartPose PlaceParts(in FigurePose pose, in Look look, Span<Matrix3x2> places, Span<float> alphas)
    {
        PartPose root = pose.Of(FigureBuild.Root);
        (places[0], alphas[0]) = (Place(root, 0, 0, look.Place), root.Alpha);
        Matrix3x2 ground = look.Place * Matrix3x2.CreateTranslation(look.ToGround);
        for (int i = 0; i < _parts.Length; i++)
        {
            ref readonly FigurePart part = ref _parts[i];
            ref readonly Role role = ref _roles[i];
            PartPose own = role.Number is { } number ? pose.Of(number) : PartPose.Rest;
            if (role.IsGround && look.ShadowSize is { } size)
                (own.Wide, own.High) = (size.X, size.Y);
            bool liesAlone = part.Parent < 0 && role.IsGround;
            places[i + 1] = Place(own, part.PivotX, part.PivotY, liesAlone ? ground : places[part.Parent + 1]);
            alphas[i + 1] = own.Alpha * (liesAlone ? 1 : alphas[part.Parent + 1]) * (role.IsHat ? look.Hat : 1);
        }
        return root;
    }

    bool Has(Face wanted)
    {
        foreach (ref readonly Role role in _roles.AsSpan())
            if (role.Face == wanted)
                return true;
        return false;
    }

    static Face? FaceOf(string part)
    {
        if (!part.StartsWith("face-"))
            return null;
        return Enum.TryParse(part["face-".Length..], ignoreCase: true, out Face face)
            ? face
            : throw new FormatException($"There is no face for the part \"{part}\".");
    }

    /// <summary>Stretched first, then turned around the pivot, then moved, then taken along by the parent.</summary>
    static Matrix3x2 Place(in PartPose pose, float pivotX, float pivotY, in Matrix3x2 parent)
    {
        (float sin, float cos) = MathF.SinCos(pose.Turn * (MathF.PI / 180));
        var own = new Matrix3x2(
            cos * pose.Wide,
            sin * pose.Wide,
            -sin * pose.High,
            cos * pose.High,
            pivotX + pose.X,
            pivotY + pose.Y
        );
        own.Translation -= Vector2.TransformNormal(new Vector2(pivotX, pivotY), own);
        return own * parent;
    }

    /// <param name="Number">The one under which clips know the part; null when no clip moves it.</param>
    /// <param name="IsGround">It lies on the ground, also while the figure hangs above that.</param>
    /// <param name="Face">The face that it shows, if it is one.</param>
    readonly record struct Role(int? Number, bool IsGround, bool IsHat, Face? Face);
}
