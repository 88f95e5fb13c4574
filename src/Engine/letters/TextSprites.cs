/*
 * Turns the laid-out letters of a text into sprites and adds them to the list of a picture. Make
 * goes over the lines once for each layer the look asks for, finds each letter's spot on the sheet
 * and fills two arrays side by side: the sprites and the letters they belong to. Draw then only
 * places, moves and tints copies of them, so a text that moves needs no new layout. Draw doesn't
 * check AreStale itself: Make has to run first, and again once that is true.
 */
using System.Numerics;

namespace Engine;

/// <summary>The sprites of a text, made for the window as it is and copied for each picture.</summary>
sealed class TextSprites(Letters letters, FittedText text)
{
    SpriteRecord[] _sprites = [];

    /// <summary>To which letter each sprite belongs.</summary>
    int[] _owners = [];
    int _count,
        _sheetEdition;
    float _pixelsPerUnit;

    /// <summary>The window has another size, or the sheet has lost its letters.</summary>
    public bool AreStale => _sheetEdition != letters.Sheet.Edition || _pixelsPerUnit != letters.PixelsPerUnit;

    /// <summary>
    /// AreStale knows only the window and the sheet, so a change to the text or its look needs a
    /// call of its own.
    /// </summary>
    public void Make()
    {
        // Noted before any letter is looked up: should a lookup change the edition, the sprites
        // still count as stale.
        _sheetEdition = letters.Sheet.Edition;
        _pixelsPerUnit = letters.PixelsPerUnit;
        // The arrays keep their length for the next filling; what lies beyond the count is left
        // over and not drawn.
        _count = 0;
        // All shadows and outlines go first, or each would cover the letter before it.
        if (text.Look.shadowColor.A > 0)
            AddLayer(Layer.Shadow);
        if (text.Look.outline > 0)
            AddLayer(Layer.Outline);
        AddLayer(Layer.Letter);
    }

    /// <inheritdoc cref="TextBlock.Draw"/>
    public void Draw(SpriteList into, in Matrix3x2 place, Color tint, LetterMotion? motion)
    {
        bool isUpright =
            MathF.Abs(place.M11 - 1) + MathF.Abs(place.M22 - 1) + MathF.Abs(place.M12) + MathF.Abs(place.M21) < 1e-4f;
        // On whole pixels, or small letters blur. Turned or growing ones would tremble instead.
        Vector2 corner = isUpright ? new(Snap(place.M31), Snap(place.M32)) : place.Translation;
        for (int i = 0; i < _count; i++)
        {
            SpriteRecord sprite = _sprites[i];
            if (motion is not null && !TryMove(ref sprite, motion(_owners[i])))
                continue;
            if (isUpright)
                (sprite.X, sprite.Y) = (sprite.X + corner.X, sprite.Y + corner.Y);
            else
                sprite.Apply(place);
            if (tint != Color.White)
                sprite.Tint = tint.Over(sprite.Tint);
            into.Add(sprite);
        }
    }

    /// <summary>
    /// At 1.5 pixels per unit, 3.5 units are 5.25 pixels; rounded to 5, they come back as 3.33
    /// units.
    /// </summary>
    float Snap(float units) => MathF.Round(units * _pixelsPerUnit) / _pixelsPerUnit;

    /// <summary>False when nothing is seen of it.</summary>
    static bool TryMove(ref SpriteRecord sprite, in LetterPose pose)
    {
        if (pose is { Alpha: <= 0 } or { Scale: 0 })
            return false;
        // Letters grow around their own middle.
        Vector2 way = new Vector2(sprite.X, sprite.Y) * (1 - pose.Scale) + pose.Shift * new Vector2(1, -1);
        // With the middle at 10 and scale 2, the way is -10, and 10 * 2 - 10 leaves the middle at
        // 10.
        sprite.Apply(new(pose.Scale, 0, 0, pose.Scale, way.X, way.Y));
        if (pose.Alpha < 1)
            sprite.Tint = Color.White.WithAlpha(pose.Alpha).Over(sprite.Tint);
        return true;
    }

    void AddLayer(Layer layer)
    {
        TextLook look = text.Look;
        float middle = letters.Find(look.font).Middle;
        // Y grows from line to line here, so Anchor.Y 1 means the top: 60 units left over at 0.5
        // give 30. Endless room has nothing to share out and would make the places infinite.
        float top = float.IsFinite(text.Room.Y) ? (text.Room.Y - text.Size.Y) * (1 - look.align.Anchor.Y) : 0,
            room = float.IsFinite(text.Room.X) ? text.Room.X : text.Size.X;
        foreach (TextLine line in text.Lines)
        {
            float x = (room - line.Width) * look.align.Anchor.X,
                center = top + line.Height / 2,
                baseLine = center + middle * line.Height / look.lineHeight;
            for (int i = line.Start; i < line.End; i++)
            {
                TextLetter letter = text.Letters[i];
                float half = letter.Width(text.Scale) / 2;
                // Icons get no shadow or outline, but x moves past them in each layer, or the
                // letters after them would lose theirs.
                if (letter.Icon is not { } icon)
                    AddLetter(layer, i, letter, x, baseLine);
                else if (layer == Layer.Letter)
                {
                    Vector2 down = new(0, letter.Size * text.Scale.Y / 2);
                    icon.Lay(new(x + half, center), new(half, 0), down, Matrix3x2.Identity);
                    Add(i, icon);
                }
                x += 2 * half;
            }
            top += line.Height;
            if (!line.IsCut)
                continue;
            // The dots take colour, boldness and motion from the last letter kept. In an empty
            // line, End - 1 would belong to the line before.
            int last = Math.Max(line.Start, line.End - 1);
            AddLetter(layer, last, text.Letters[last] with { Glyph = text.Dots, Size = look.size }, x, baseLine);
        }
    }

    void AddLetter(Layer layer, int owner, in TextLetter letter, float x, float baseLine)
    {
        LetterSpot spot = letters.Sheet.Find(Key(layer, letter));
        if (spot.Width == 0)
            return;
        baseLine += letter.Glyph.Drop * letter.Size * text.Scale.Y;
        if (layer == Layer.Shadow)
            (x, baseLine) = (x + text.Look.shadow.X, baseLine - text.Look.shadow.Y);
        // Rounded before the spot's offset is added, so the sprite covers whole pixels: at 2
        // pixels per unit, x 10.3 becomes pixel 21.
        float left = MathF.Round(x * _pixelsPerUnit) + spot.Left,
            upper = MathF.Round(baseLine * _pixelsPerUnit) + spot.Top;
        SpriteRecord sprite = SpriteRecord.Upright(
            (left + spot.Width / 2f) / _pixelsPerUnit,
            (upper + spot.Height / 2f) / _pixelsPerUnit,
            spot.Width / _pixelsPerUnit,
            spot.Height / _pixelsPerUnit
        );
        (sprite.Left, sprite.Right) = (spot.X, (ushort)(spot.X + spot.Width));
        (sprite.Top, sprite.Bottom) = (spot.Y, (ushort)(spot.Y + spot.Height));
        sprite.Page = spot.Page;
        sprite.Tint = layer switch
        {
            Layer.Letter => letter.Color,
            Layer.Outline => text.Look.outlineColor.Packed,
            _ => text.Look.shadowColor.Packed,
        };
        Add(owner, sprite);
    }

    /// <summary>
    /// A shadow has the outline's width too, as it falls from the outlined letter. Without an
    /// outline its key equals the letter's, and both share one spot.
    /// </summary>
    LetterKey Key(Layer layer, in TextLetter letter) =>
        new(
            letter.Glyph.File,
            letter.Glyph.Number,
            Quarters(letter.Size * text.Scale.Y),
            Quarters(layer == Layer.Letter ? 0 : text.Look.outline),
            letter.IsBold,
            (byte)MathF.Round(LetterKey.Whole * text.Scale.X / text.Scale.Y)
        );

    /// <summary>
    /// Sizes that differ by less than a quarter pixel can share a key: at 2 pixels per unit, 12.3
    /// units give 98.4, so 98.
    /// </summary>
    ushort Quarters(float units) => (ushort)MathF.Round(units * _pixelsPerUnit * 4);

    void Add(int owner, in SpriteRecord sprite)
    {
        if (_count == _sprites.Length)
        {
            // Both arrays grow together, 16, 32, 64, since one index serves both.
            int room = Math.Max(16, _count * 2);
            Array.Resize(ref _sprites, room);
            Array.Resize(ref _owners, room);
        }
        (_sprites[_count], _owners[_count]) = (sprite, owner);
        _count++;
    }

    enum Layer
    {
        Shadow,
        Outline,
        Letter,
    }
}
