@echo off
rem Fetches the game's three fonts (Open Font License) from npm, once. Without them the game uses fonts of the machine.
setlocal
cd /d "%~dp0"
if exist jua-licence.txt exit /b 0
call npm ci --no-audit --no-fund --silent 2>nul
if errorlevel 1 (
    if not exist Jua_400Regular.ttf echo The game's own fonts are missing, and texts may not fit: they come by npm. Install Node.js and start this again.
    exit /b 0
)
for %%f in (fredoka\600SemiBold nunito\800ExtraBold jua\400Regular) do copy /y node_modules\@expo-google-fonts\%%f\*.ttf . >nul
for %%f in (fredoka nunito jua) do copy /y node_modules\@expo-google-fonts\%%f\LICENSE_FONT %%f-licence.txt >nul
rmdir /s /q node_modules
exit /b 0
