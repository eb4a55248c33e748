using System.Xml;
using System.Xml.Linq;
using Engine;

namespace Xml;

/// <summary>An element with its text and attributes.</summary>
public class XmlItem
{
    public string key = "", value = "";
    public Dictionary<string, string> attributes = [];
}

/// <summary>Short texts with attributes, such as the mails to the support: the elements below the root of a file in content/texts.</summary>
public static class XmlLoader
{
    /// <summary>Nothing for a blank name, and for a file that is missing or cannot be read.</summary>
    public static void LoadXml(string fileName, out List<XmlItem> list)
    {
        XElement? root = null;
        if (Resources.File("texts/" + fileName, ".xml") is { } file)
        {
            try { root = XElement.Load(file); }
            catch (Exception e) when (e is XmlException or IOException or UnauthorizedAccessException) { Log.Error($"{Resources.NameOf(file)}: {e.Message}"); }
        }
        list = [.. (root?.Elements() ?? []).Select(element => new XmlItem
        {
            key = element.Name.LocalName, value = element.Value,
            attributes = element.Attributes().ToDictionary(attribute => attribute.Name.LocalName, attribute => attribute.Value),
        })];
    }
}
