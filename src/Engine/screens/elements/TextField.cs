using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>
/// A line that the player writes. Korean, Japanese and Chinese come through the system's input method.
/// </summary>
public sealed class TextField : Touchable, ITextField
{
    /// <summary>Shows what is written. It moves aside so that the caret stays in its mask.</summary>
    public required Text line;

    /// <summary>Blinks where the next letter comes.</summary>
    public required Box caret;

    /// <summary>Seen while nothing is written.</summary>
    public required Text hint;

    /// <summary>Letters as a reader counts them; 0 = no limit.</summary>
    public int mostLetters;

    string _written = "",
        _composed = "";

    /// <summary>Where in the written text the next letter is inserted.</summary>
    int _place;
    double _blinksSince;

    public event Action<string>? Changed;

    /// <summary>Enter, Escape, anything on a game pad, or a press elsewhere.</summary>
    public event Action<string>? Finished;

    public string Written
    {
        get => _written;
        set
        {
            _written = value;
            _place = value.Length;
            Refresh();
        }
    }

    public bool IsBeingWritten => Input.Field == this;

    Area ITextField.Caret => caret.AreaOnCanvas;

    static Input Input => Game.Of<Input>();

    public void Begin()
    {
        if (!IsBeingWritten)
            (Input.Field as TextField)?.End();
        Input.Field = this;
        Refresh();
    }

    public void End()
    {
        if (!IsBeingWritten)
            return;
        // The last syllable of a Korean name is in the making until the player goes elsewhere.
        if (_composed.Length > 0)
            ((ITextField)this).Type(_composed);
        if (!IsBeingWritten)
            return; // A listener of Changed has ended the writing.
        Input.Field = null;
        Refresh();
        Finished.Tell(_written, "screen", this);
    }

    void ITextField.Type(string typed)
    {
        _composed = "";
        foreach (string letter in Letters(typed))
        {
            if (mostLetters > 0 && new StringInfo(_written).LengthInTextElements >= mostLetters)
                break;
            if (char.IsControl(letter[0]))
                continue;
            _written = _written.Insert(_place, letter);
            _place += letter.Length;
        }
        Tell();
    }

    void ITextField.Compose(string composed)
    {
        _composed = composed;
        Refresh();
    }

    void ITextField.Press(Key key)
    {
        switch (key)
        {
            case Key.Backspace when _place > 0:
                int before = Before(_place);
                _written = _written.Remove(before, _place - before);
                _place = before;
                Tell();
                return;
            case Key.Delete when _place < _written.Length:
                _written = _written.Remove(_place, StringInfo.GetNextTextElementLength(_written, _place));
                Tell();
                return;
            case Key.Left when _place > 0:
                _place = Before(_place);
                break;
            case Key.Right when _place < _written.Length:
                _place += StringInfo.GetNextTextElementLength(_written, _place);
                break;
            case Key.Home:
                _place = 0;
                break;
            case Key.End:
                _place = _written.Length;
                break;
            case Key.Enter or Key.PadEnter or Key.Escape:
            // A game pad writes nothing, and whoever has no other keys would never get out of the field.
            case >= Key.ControllerSouth:
                End();
                return;
        }
        Refresh();
    }

    protected override void Created() => line.isPlain = true;

    protected override void Enabled()
    {
        Game.Screens.SelectedChanged += LookAround;
        Refresh();
    }

    protected override void Disabled()
    {
        Game.Screens.SelectedChanged -= LookAround;
        if (IsBeingWritten)
            Input.Field = null;
    }

    protected override void Click(Pointer pointer)
    {
        // Before anything can move: the letter that was meant is the one under the pointer. A syllable in the making
        // stays where it was begun.
        if (_composed.Length == 0)
            _place = PlaceAt(pointer.Position.X - line.Object.Need<Box>().AreaOnCanvas.Least.X);
        Begin();
    }

    protected override void Update() => caret.Object.IsOn = IsBeingWritten && (Clock.RealTime - _blinksSince) % 1 < 0.5;

    void LookAround()
    {
        if (Game.Screens.Selected != this)
            End();
    }

    void Tell()
    {
        Refresh();
        Changed.Tell(_written, "screen", this);
    }

    void Refresh()
    {
        string shown = _written.Insert(_place, _composed);
        if (line.Value != shown)
            line.Value = shown;
        hint.IsOn = shown.Length == 0;
        _blinksSince = Clock.RealTime;
        Box box = line.Object.Need<Box>();
        float at = line.WidthUpTo(_place + _composed.Length),
            room = Math.Max(0, box.Size.X - caret.size.X),
            all = line.WidthUpTo(shown.Length);
        float hidden = IsBeingWritten ? Math.Clamp(-box.Shift.X, at - room, at) : 0;
        box.Shift = new(-Math.Min(hidden, Math.Max(0, all - room)), 0);
        caret.Shift = new(at + box.Shift.X, 0);
    }

    int PlaceAt(float x)
    {
        int place = 0;
        while (place < _written.Length)
        {
            int next = place + StringInfo.GetNextTextElementLength(_written, place);
            if (line.WidthUpTo(place) + line.WidthUpTo(next) > 2 * x)
                break;
            place = next;
        }
        return place;
    }

    int Before(int place)
    {
        int last = 0;
        foreach (int start in StringInfo.ParseCombiningCharacters(_written))
            if (start < place)
                last = start;
        return last;
    }

    static IEnumerable<string> Letters(string typed)
    {
        TextElementEnumerator letters = StringInfo.GetTextElementEnumerator(typed.Normalize(NormalizationForm.FormC));
        while (letters.MoveNext())
            yield return letters.GetTextElement();
    }
}
