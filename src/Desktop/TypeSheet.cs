/*
 * Fills a canvas with sample texts, lines, pictures, a light and a dial, so that text and sprite
 * drawing can be judged by eye. The constructor builds all text blocks once; each call of Paint
 * then moves the time on and adds everything anew to the two lists it is given. That time drives
 * the dial and the letters of the last text.
 */
using System.Numerics;
using Engine;

/// <summary>Shows what texts and sprites can do, until there is a game to show.</summary>
sealed class TypeSheet
{
    static readonly TextLook
        _title = new() { font = "title", size = 84, outline = 7, shadow = new(0, -5), shadowColor = Color.Parse("#150c22") },
        _caption = new() { size = 36, outline = 5 },
        _paragraph = new() { size = 32, color = Color.Parse("#fff6e0"), align = Spot.Parse("top-left", null) };

    static readonly Color _dark = Color.Parse("#59507f");

    readonly Letters _letters;
    readonly PictureBook _pictures;
    readonly List<(TextBlock Text, Vector2 Place)> _texts = [];
    float _time;

    public TypeSheet(Letters letters, PictureBook pictures)
    {
        (_letters, _pictures) = (letters, pictures);
        // This changes the caller's own Letters, which the blocks from Add share. The texts below
        // name the mark as <style=gold>.
        letters.Marks["gold"] = new() { color = Color.Parse("#ffc63d"), font = "title", scale = 1.2f };
        Add("킹 슬라임", 40, 60, 500, 110, _title);
        Add("KING SLIME", 540, 60, 500, 110, _title with { color = Color.Parse("#ffc63d") });
        Add("치명타! <sprite=icons/coin> <color=#ffc63d>342</color>", 40, 180, 500, 60, _caption);
        Add("234 / 300 · 64% · 1,280", 540, 180, 500, 60, _caption);
        Add("공격력이 <style=gold>15%</style> 오르고 쿨타임이 <color=#6fe06a>2.5초</color> 줄어듭니다. 적을 쓰러뜨리면 <b>영혼</b>을 얻고, 낡은 문은 열쇠 없이도 열립니다.", 40, 270, 480, 260, _paragraph);
        Add("Attack rises by <style=gold>15%</style>, and the cooldown drops by <color=#6fe06a>2.5 s</color>. Whoever falls leaves a <b>soul</b> behind.", 560, 270, 480, 260, _paragraph);
        Add("자동으로 작아지는 아주 긴 한 줄의 글 Shrinks to fit", 40, 560, 480, 50, _caption with { leastSize = 16, wraps = false });
        Add("너무 길어서 끝까지 보이지 않는 글입니다 Cut at the end", 560, 560, 480, 50, _caption with { shortens = true, wraps = false });
        Add("감옥 지하 3층", 40, 640, 480, 60, _caption with { color = Color.Parse("#c9c0e0"), shadowColor = Color.Parse("#000000"), shadowSoftness = 6, outline = 0, shadow = new(0, -4) });
        // Keep this one last: Paint types out whichever text ends the list.
        Add("한 글자씩 나타납니다 one by one", 560, 640, 480, 60, _caption);
    }

    public Color Paint(SpriteList list, SpriteList lights)
    {
        // Time counts calls and not the clock: 60 calls make one second, however long they take.
        _time += 1 / 60f;
        lights.Add(SpriteRecord.Upright(540, 1200, 1500, 1500) with { Tint = 0xFF80C8FF, Kind = SpriteKind.Light });
        list.Add(SpriteRecord.Upright(540, 960, 1080, 1920) with { Tint = Color.Parse("#2d2a55").Packed, Kind = SpriteKind.Plain, Lit = 255 });
        list.BeginClip(60, 800, 500, 1100);
        // The lines span x 40 to 595 and y 780 to 1120, so they reach past the clip's edges at 60
        // and 800 and show the cut.
        for (int i = 0; i < 12; i++) list.Add(SpriteRecord.Line(new(40 + i * 45, 1120), new(100 + i * 45, 780), 18, Color.Parse("#ff3b52")));
        list.EndClip();
        Show(list, "bosses/king-slime", 780, 1100, 1);
        Show(list, "heroes/warrior", 200, 1400, 1.5f);
        Show(list, "enemies/skeleton", 450, 1400, 1.5f);
        Show(list, "enemies/bat", 700, 1400, 1.5f);
        if (_pictures.Find("icons/flame", out Picture? flame) && flame.Sprite is { } piece)
        {
            var cooldown = new SpriteRecord { Tint = uint.MaxValue, Kind = SpriteKind.Dial, Dissolve = (byte)(_time * 60) };
            // Scaled first, then moved. The other way round the scale would double the place too,
            // to 1760, 2600.
            cooldown.Place(piece, Matrix3x2.CreateScale(2) * Matrix3x2.CreateTranslation(880, 1300));
            list.Add(cooldown);
        }
        for (int i = 0; i < _texts.Count; i++)
        {
            (TextBlock text, Vector2 place) = _texts[i];
            bool isTyped = i == _texts.Count - 1;
            // The count grows by one letter every two calls; int.MaxValue shows the other texts
            // whole.
            text.Draw(list, Matrix3x2.CreateTranslation(place), Color.White, isTyped ? (int)(_time * 30) : int.MaxValue, isTyped ? Appear : null);
        }
        return _dark;
    }

    void Show(SpriteList list, string name, float x, float y, float scale)
    {
        // A name that isn't found draws nothing, and the rest of the sheet still appears.
        if (_pictures.Find(name, out Picture? picture)) picture.Draw(list, Look.At(x, y, scale) with { Lit = 0.2f });
    }

    LetterPose Appear(int letter)
    {
        // Each letter starts 0.2 / 6 = 1/30 s after the one before, in step with the 30 letters a
        // second in Paint, and takes 1/6 s. Letter 10 begins at 0.33 s and rests at 0.5 s, at full
        // size and with no shift.
        float part = Math.Clamp(_time * 6 - letter * 0.2f, 0, 1);
        return new() { Shift = new(0, 20 * (1 - part)), Scale = 0.5f + part / 2, Alpha = part };
    }

    void Add(string text, float x, float y, float width, float height, TextLook look) =>
        _texts.Add((new TextBlock(_letters) { Text = text, Look = look, Room = new(width, height) }, new(x, y)));
}
