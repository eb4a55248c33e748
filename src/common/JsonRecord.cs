using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Common;

/// <summary>
/// Settings that are no table, from JSON into the public fields of a record. A member without a field is a fault: it would be a setting
/// that does nothing.
/// </summary>
public static class JsonRecord
{
    /// <summary>What a file does not mention stays as it is in the record given.</summary>
    public static object? Load(string file, Type type, object? record = null)
    {
        var bytes = Encoding.UTF8.GetBytes(File.ReadAllText(file));      // without the mark that some editors put before a text
        var reader = new Utf8JsonReader(bytes, new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        try
        {
            reader.Read();
            return Value(ref reader, type, record);
        }
        catch (JsonException e) { throw new ContentException(new(file, (int)(e.LineNumber ?? 0) + 1, "This is no proper JSON here.")); }
        catch (Exception e) when (e is FormatException or InvalidOperationException or ArgumentException or OverflowException)
        {
            throw new ContentException(new(file, 1 + bytes.AsSpan(0, (int)reader.TokenStartIndex).Count((byte)'\n'), e.Message));
        }
    }

    static object? Value(ref Utf8JsonReader reader, Type type, object? now)
    {
        if (reader.TokenType == JsonTokenType.Null) return now;
        if (CellReader.ElementOf(type) is { } element)
        {
            if (reader.TokenType != JsonTokenType.StartArray) throw new FormatException("A list needs square brackets.");
            var list = new List<object?>();
            while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) list.Add(Value(ref reader, element, null));
            return CellReader.Fill(type, list);
        }
        if (type == typeof(string)) return reader.GetString();
        if (type == typeof(bool)) return reader.GetBoolean();
        if (type.IsEnum) return reader.TokenType == JsonTokenType.String ? Enum.Parse(type, reader.GetString()!) : Enum.ToObject(type, reader.GetInt32());
        if (type.IsPrimitive) return Convert.ChangeType(reader.GetDouble(), type, CultureInfo.InvariantCulture);

        object record = now ?? Activator.CreateInstance(type)!;
        if (reader.TokenType != JsonTokenType.StartObject) throw new FormatException($"{type.Name} needs braces.");
        while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
        {
            var name = reader.GetString()!;
            var field = type.GetField(name) ?? throw new FormatException($"{type.Name} has no {name}.");
            reader.Read();
            field.SetValue(record, Value(ref reader, field.FieldType, field.GetValue(record)));
        }
        return record;
    }
}
