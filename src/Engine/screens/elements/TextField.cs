using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>A line that the player writes. Korean, Japanese and Chinese come through the system's input method.</summary>
public sealed class TextField : Touchable, ITextField
{
    public required Text text;

    /// <summary>Seen while nothing is written.</summary>
    public Text? hint;

    /// <summary>Letters as a reader counts them; 0 = no limit.</summary>
    public int mostLetters;

    string _written = "", _composed = "";
    int _caret;

    public event Action<string>? Changed;

    /// <summary>Enter, or a press elsewhere.</summary>
    public event Action<string>? Finished;

    public string Written
    {
        get => _written;
        set
        {
            _written = value;
            _caret = value.Length;
            Refresh();
        }
    }

    public bool IsBeingWritten => Input?.Field == this;

    Area ITextField.Caret => Object.Get<Box>()?.AreaOnCanvas ?? default;

    static Input? Input => Game.Find<Input>();

    public void Begin()
    {
        if (Input is { } input)
        {
            if (input.Field != this) (input.Field as TextField)?.End();
            input.Field = this;
        }
        Refresh();
    }

    public void End()
    {
        if (!IsBeingWritten) return;
        // The last syllable of a Korean name is in the making until the player goes elsewhere.
        if (_composed.Length > 0) ((ITextField)this).Type(_composed);
        if (!IsBeingWritten) return; // Whoever heard of the change has ended it.
        Input!.Field = null; // It is this field's, so there is one.
        _composed = "";
        Refresh();
        Finished.Tell(_written, "screen", this);
    }

    void ITextField.Type(string typed)
    {
        _composed = "";
        foreach (string letter in Letters(typed))
        {
            if (mostLetters > 0 && new StringInfo(_written).LengthInTextElements >= mostLetters) break;
            if (char.IsControl(letter[0])) continue;
            _written = _written.Insert(_caret, letter);
            _caret += letter.Length;
        }
        Tell();
    }

    void ITextField.Compose(string composed, int caret)
    {
        _composed = composed;
        Refresh();
    }

    void ITextField.Press(Key key)
    {
        switch (key)
        {
            case Key.Backspace when _caret > 0:
                int before = Before(_caret);
                _written = _written.Remove(before, _caret - before);
                _caret = before;
                Tell();
                break;
            case Key.Delete when _caret < _written.Length:
                _written = _written.Remove(_caret, StringInfo.GetNextTextElementLength(_written, _caret));
                Tell();
                break;
            case Key.Left when _caret > 0: _caret = Before(_caret); break;
            case Key.Right when _caret < _written.Length: _caret += StringInfo.GetNextTextElementLength(_written, _caret); break;
            case Key.Home: _caret = 0; break;
            case Key.End: _caret = _written.Length; break;
            case Key.Enter or Key.Escape: End(); return;
        }
        Refresh();
    }

    protected override void Enabled()
    {
        Game.Screens.SelectedChanged += LookAround;
        Refresh();
    }

    protected override void Disabled()
    {
        Game.Screens.SelectedChanged -= LookAround;
        if (IsBeingWritten) Input!.Field = null; // Asked just before.
    }

    protected override void Click(Pointer pointer) => Begin();

    protected override void Update()
    {
        if (IsBeingWritten) Refresh();
    }

    void LookAround()
    {
        if (Game.Screens.Selected != this) End();
    }

    void Tell()
    {
        Refresh();
        Changed.Tell(_written, "screen", this);
    }

    void Refresh()
    {
        // The caret blinks twice a second, in the place where the next letter comes.
        string caret = IsBeingWritten && Clock.RealTime % 1 < 0.5 ? "|" : "";
        string shown = _written.Insert(_caret, _composed + caret);
        if (text.Value != shown) text.Value = shown;
        if (hint is not null) hint.IsOn = _written.Length + _composed.Length == 0 && !IsBeingWritten;
    }

    int Before(int caret)
    {
        int last = 0;
        foreach (int start in StringInfo.ParseCombiningCharacters(_written))
            if (start < caret) last = start;
        return last;
    }

    static IEnumerable<string> Letters(string typed)
    {
        TextElementEnumerator letters = StringInfo.GetTextElementEnumerator(typed.Normalize(NormalizationForm.FormC));
        while (letters.MoveNext()) yield return letters.GetTextElement();
    }
}
