/*
 * Parses a short text into timed legs and turns them into one value for each sample. The
 * constructor checks the words and fills the legs in order; Over walks them without changing them,
 * so one curve can serve many calls. The converter takes a curve from a JSON string or a plain
 * number, and writes back the text it came from.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

/// <summary>
/// A value that moves in time, as a designer writes it: "880 >0.1 440" glides down in 0.1 s, "C5 |0.07 G5" stays for
/// 0.07 s and jumps. Notes stand for their frequency.
/// </summary>
[JsonConverter(typeof(Converter))]
public sealed class Curve
{
    readonly string _text;
    readonly List<(double Seconds, float From, float To)> _legs = [];
    readonly float _last;

    public Curve(string text)
    {
        _text = text;
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // One value, then a mark and a value for each leg, makes an odd count. An empty text has 0
        // words and fails here too, so words[0] exists below.
        if (words.Length % 2 == 0)
            throw new FormatException(
                $"\"{text}\" is no curve. Write values with \">seconds\" or \"|seconds\" between them."
            );
        _last = Value(words[0]);
        for (int i = 1; i < words.Length; i += 2)
        {
            if (
                words[i][0] is not ('>' or '|')
                || !double.TryParse(words[i][1..], NumberStyles.Float, CultureInfo.InvariantCulture, out double seconds)
                || seconds <= 0
            )
                throw new FormatException(
                    $"\"{words[i]}\" in \"{text}\" should be \">seconds\" (glide) or \"|seconds\" (stay, then jump)."
                );
            float next = Value(words[i + 1]);
            // "880 >0.1 440" gives the leg (0.1, 880, 440), but "880 |0.1 440" gives (0.1, 880,
            // 880): 440 is heard only once that leg is over.
            _legs.Add((seconds, _last, words[i][0] == '>' ? next : _last));
            _last = next;
        }
    }

    /// <summary>The curve's values, one for each sample.</summary>
    public float[] Over(int samples)
    {
        var values = new float[samples];
        int done = 0;
        double end = 0;
        foreach ((double seconds, float from, float to) in _legs)
        {
            double start = end;
            end += seconds * Synthesiser.Rate;
            // Ears hear ratios: a glide over an octave passes each half tone in the same time.
            bool asRatio = from > 0 && to > 0 && from != to;
            // The count runs on from leg to leg while the ends stay fractions of samples, so
            // rounding doesn't add up.
            for (; done < samples && done < end; done++)
            {
                double part = (done - start) / (end - start);
                // Halfway from 880 to 440 this gives about 622, not 660. A ratio needs both ends
                // above zero, so other glides are straight lines.
                values[done] = (float)(asRatio ? from * Math.Pow(to / from, part) : from + (to - from) * part);
            }
        }
        values.AsSpan(done).Fill(_last);
        return values;
    }

    static float Value(string word)
    {
        if (float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float number))
            return number;
        return Note.TryRead(word, out int note)
            ? (float)Note.Frequency(note)
            : throw new FormatException($"\"{word}\" is neither a number nor a note such as F#4.");
    }

    sealed class Converter : JsonConverter<Curve>
    {
        public override Curve Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            try
            {
                return new Curve(
                    reader.TokenType == JsonTokenType.Number
                        ? reader.GetDouble().ToString(CultureInfo.InvariantCulture)
                        : reader.GetString() ?? ""
                );
            }
            catch (FormatException wrong)
            {
                // SoundFolder catches only this type, and lists it as a mistake of the recipe
                // file.
                throw new JsonException(wrong.Message);
            }
        }

        /// <summary>
        /// The text goes into the hash of a recipe, so a curve that is written differently makes
        /// its sound anew even if its values are the same.
        /// </summary>
        public override void Write(Utf8JsonWriter writer, Curve value, JsonSerializerOptions options) =>
            writer.WriteStringValue(value._text);
    }
}
