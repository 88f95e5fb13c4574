/*
 * Keeps the pictures of the game in a dictionary by name and stores them in a binary index. Load
 * opens the index in the baked folder, has the builds read from the clips folder and passes both
 * to Read, which joins each figure to its build by name. Write produces the same layout from a
 * collection of pictures. The layout has no field names or offsets, so Read and Write, with their
 * helpers for figures and pieces, must handle the same fields with the same types in the same
 * order.
 */
using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>
/// All pictures of the game by their names: where they lie on the pages, and how large they are. Needs no window.
/// </summary>
public sealed class PictureBook
{
    public const string FileName = "pictures.index";
    /// <summary>
    /// Stands first in the index. Change it whenever the layout changes, or Read would take the
    /// bytes of an older index for other fields.
    /// </summary>
    const int Format = 2;

    readonly Dictionary<string, Picture> _pictures;

    PictureBook(Dictionary<string, Picture> pictures, IReadOnlyDictionary<string, FigureBuild> builds) =>
        (_pictures, Builds) = (pictures, builds);

    public IReadOnlyCollection<Picture> Pictures => _pictures.Values;

    /// <summary>How figures and screens move, by the names of their files.</summary>
    public IReadOnlyDictionary<string, FigureBuild> Builds { get; }

    /// <summary>
    /// For names that must exist; Find is for those that may be missing. Both compare names
    /// exactly, with upper and lower case distinct.
    /// </summary>
    public Picture this[string name] =>
        Find(name, out Picture? picture) ? picture : throw new KeyNotFoundException($"There is no picture \"{name}\".");

    public bool Find(string name, [NotNullWhen(true)] out Picture? picture) => _pictures.TryGetValue(name, out picture);

    /// <param name="baked">The folder with the pages and their index.</param>
    /// <param name="clips">The folder with the movements of all builds.</param>
    public static PictureBook Load(string baked, string clips)
    {
        using FileStream index = File.OpenRead(Path.Combine(baked, FileName));
        return Read(index, FigureBuild.ReadAll(clips));
    }

    /// <summary>Beside the program, or in the checkout that it was built in.</summary>
    public static string FindFolder()
    {
        // Climbs from the program's folder towards the root and takes the first folder with
        // baked/pictures.index in it. GetDirectoryName gives null above the root, which ends the
        // loop.
        for (string? folder = AppContext.BaseDirectory; folder is not null; folder = Path.GetDirectoryName(folder))
            if (File.Exists(Path.Combine(folder, "baked", FileName)))
                return Path.Combine(folder, "baked");
        throw new FileNotFoundException("The pictures are not baked. Build the game, or run the baker.");
    }

    /// <param name="builds">How figures move, by the names of their builds.</param>
    public static PictureBook Read(Stream stream, IReadOnlyDictionary<string, FigureBuild> builds)
    {
        // Disposing the reader closes the caller's stream too.
        using var reader = new BinaryReader(stream);
        // Checked before anything else is read, since the count and all that follows only make
        // sense in this layout.
        if (reader.ReadInt32() != Format)
            throw new InvalidDataException("The pictures were baked for another version of the game.");
        int count = reader.ReadInt32();
        var pictures = new Dictionary<string, Picture>(count);
        for (int i = 0; i < count; i++)
        {
            string name = reader.ReadString();
            var box = new PictureBox(
                reader.ReadSingle(),
                reader.ReadSingle(),
                reader.ReadSingle(),
                reader.ReadSingle()
            );
            // A flag stands before each optional field, and the field's bytes follow only if it is
            // true.
            PagePiece? sprite = reader.ReadBoolean() ? ReadPiece(reader) : null;
            Slices? slices = reader.ReadBoolean()
                ? new Slices(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle())
                : null;
            // Add throws if a name comes twice. The flag for the figure is read within this call,
            // after the slices, which is its place in the index.
            pictures.Add(
                name,
                new Picture(name, box, sprite, slices, reader.ReadBoolean() ? ReadFigure(reader, builds) : null)
            );
        }
        return new PictureBook(pictures, builds);
    }

    public static void Write(Stream stream, IReadOnlyCollection<Picture> pictures)
    {
        // The stream is closed together with the writer, so nothing can be appended to it
        // afterwards.
        using var writer = new BinaryWriter(stream);
        writer.Write(Format);
        writer.Write(pictures.Count);
        foreach (Picture picture in pictures)
        {
            writer.Write(picture.Name);
            writer.Write(picture.Box.Left);
            writer.Write(picture.Box.Top);
            // Width and Height are those of the box, so these four floats are the ones that Read
            // puts back into a PictureBox.
            writer.Write(picture.Width);
            writer.Write(picture.Height);
            writer.Write(picture.Sprite is not null);
            if (picture.Sprite is { } sprite)
                WritePiece(writer, sprite);
            writer.Write(picture.Slices is not null);
            if (picture.Slices is { } slices)
            {
                writer.Write(slices.Left);
                writer.Write(slices.Top);
                writer.Write(slices.Right);
                writer.Write(slices.Bottom);
            }
            writer.Write(picture.Figure is not null);
            if (picture.Figure is { } figure)
                WriteFigure(writer, figure);
        }
    }

    static FigureDrawing ReadFigure(BinaryReader reader, IReadOnlyDictionary<string, FigureBuild> builds)
    {
        string build = reader.ReadString();
        // The count is a single byte and comes before the parts, so the array can be made at its
        // final size.
        var parts = new FigurePart[reader.ReadByte()];
        for (int i = 0; i < parts.Length; i++)
            parts[i] = new FigurePart(
                reader.ReadString(),
                reader.ReadSByte(),
                reader.ReadSingle(),
                reader.ReadSingle()
            );
        var pieces = new FigurePiece[reader.ReadByte()];
        for (int i = 0; i < pieces.Length; i++)
            pieces[i] = new FigurePiece(reader.ReadSByte(), ReadPiece(reader));
        // A build that isn't among those given yields null here and no error; the figure still
        // keeps the build's name.
        return new FigureDrawing(build, builds.GetValueOrDefault(build), parts, pieces);
    }

    static void WriteFigure(BinaryWriter writer, FigureDrawing figure)
    {
        writer.Write(figure.BuildName);
        // One byte holds each count, so a figure may have at most 255 parts and 255 pieces. Parent
        // and part numbers are signed bytes: they reach only 127, but can be negative, as for a
        // piece that belongs to no part.
        writer.Write((byte)figure.Parts.Count);
        foreach (FigurePart part in figure.Parts)
        {
            writer.Write(part.Name);
            writer.Write((sbyte)part.Parent);
            writer.Write(part.PivotX);
            writer.Write(part.PivotY);
        }
        writer.Write((byte)figure.Pieces.Count);
        foreach (FigurePiece piece in figure.Pieces)
        {
            writer.Write((sbyte)piece.Part);
            WritePiece(writer, piece.Piece);
        }
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so the reads follow the order in which PagePiece
    /// declares its fields. Reordering those fields would change what the bytes mean.
    /// </summary>
    static PagePiece ReadPiece(BinaryReader reader) =>
        new(
            reader.ReadByte(),
            reader.ReadUInt16(),
            reader.ReadUInt16(),
            reader.ReadUInt16(),
            reader.ReadUInt16(),
            reader.ReadSingle(),
            reader.ReadSingle(),
            reader.ReadSingle(),
            reader.ReadSingle()
        );

    /// <summary>
    /// Takes 25 bytes: one for the page, four times two for the edges on it, and four times four
    /// for the place and size in units. The overload of Write follows from each field's type, so
    /// changing a type in PagePiece changes the layout and needs the matching read in ReadPiece.
    /// </summary>
    static void WritePiece(BinaryWriter writer, in PagePiece piece)
    {
        writer.Write(piece.Page);
        writer.Write(piece.Left);
        writer.Write(piece.Top);
        writer.Write(piece.Right);
        writer.Write(piece.Bottom);
        writer.Write(piece.X);
        writer.Write(piece.Y);
        writer.Write(piece.Width);
        writer.Write(piece.Height);
    }
}
