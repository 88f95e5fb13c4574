using System.IO.Compression;
using Engine;

/// <summary>A picture in pixels: as a whole, and in the pieces that move by themselves.</summary>
/// <param name="Whole">Missing for figures with clips, which are always drawn in pieces.</param>
/// <param name="Pieces">From back to front; none for a picture that never moves in parts.</param>
sealed record CutPicture(PictureBox Box, CutPiece? Whole, string Build, FigurePart[] Parts, CutPiece[] Pieces)
{
    public static CutPicture Read(string file)
    {
        using var reader = new BinaryReader(
            new BufferedStream(new DeflateStream(File.OpenRead(file), CompressionMode.Decompress), 1 << 16)
        );
        var box = new PictureBox(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
        CutPiece? whole = reader.ReadBoolean() ? CutPiece.Read(reader) : null;
        string build = reader.ReadString();
        var parts = new FigurePart[reader.ReadInt32()];
        for (int i = 0; i < parts.Length; i++)
            parts[i] = new FigurePart(
                reader.ReadString(),
                reader.ReadInt32(),
                reader.ReadSingle(),
                reader.ReadSingle()
            );
        var pieces = new CutPiece[reader.ReadInt32()];
        for (int i = 0; i < pieces.Length; i++)
            pieces[i] = CutPiece.Read(reader);
        return new CutPicture(box, whole, build, parts, pieces);
    }

    public void Write(string file)
    {
        // The file is put in place in one step: a half-written one would be believed the next time.
        string unfinished = $"{file}.{Path.GetRandomFileName()}";
        using (
            var writer = new BinaryWriter(
                new BufferedStream(new DeflateStream(File.Create(unfinished), CompressionLevel.Fastest), 1 << 16)
            )
        )
        {
            writer.Write(Box.Left);
            writer.Write(Box.Top);
            writer.Write(Box.Width);
            writer.Write(Box.Height);
            writer.Write(Whole is not null);
            Whole?.Write(writer);
            writer.Write(Build);
            writer.Write(Parts.Length);
            foreach (FigurePart part in Parts)
            {
                writer.Write(part.Name);
                writer.Write(part.Parent);
                writer.Write(part.PivotX);
                writer.Write(part.PivotY);
            }
            writer.Write(Pieces.Length);
            foreach (CutPiece piece in Pieces)
                piece.Write(writer);
        }
        File.Move(unfinished, file, overwrite: true);
    }
}
